import { t } from "@sievelab/translations";
import type { KeyPress } from "../desktop-host.ts";

interface Chord {
  ctrl: boolean;
  alt: boolean;
  shift: boolean;
  meta: boolean;
  key: string;
}

const modifiers: Record<string, "ctrl" | "alt" | "shift" | "meta"> = {
  Alt: "alt",
  CmdOrCtrl: "ctrl",
  Cmd: "meta",
  Command: "meta",
  Ctrl: "ctrl",
  Shift: "shift",
};

/** Reads keys joined by "+", such as "CmdOrCtrl+Shift+S". */
function readAccelerator(accelerator: string): Chord {
  const chord: Chord = { ctrl: false, alt: false, shift: false, meta: false, key: "" };
  for (const part of accelerator.split("+")) {
    const modifier = modifiers[part];
    if (modifier) chord[modifier] = true;
    else chord.key = part === "Plus" ? "+" : part;
  }
  return chord;
}

export function matchesAccelerator(accelerator: string, press: KeyPress): boolean {
  const chord = readAccelerator(accelerator);
  if (chord.ctrl !== press.ctrl || chord.alt !== press.alt || chord.meta !== press.meta)
    return false;
  // Plus stands on another key, with or without Shift, from one keyboard to the next.
  if (chord.key === "+") return press.key === "+" || press.key === "=";
  return chord.shift === press.shift && chord.key.toLowerCase() === press.key.toLowerCase();
}

/** As menus show it, in the words of the user's keyboard, such as "Ctrl Shift S". */
export function formatAccelerator(accelerator: string): string {
  const { ctrl, alt, shift, meta, key } = readAccelerator(accelerator);
  const names = [ctrl && t("Ctrl"), alt && "Alt", shift && t("Shift"), meta && "Super", key];
  return names.filter(Boolean).join(" ");
}
