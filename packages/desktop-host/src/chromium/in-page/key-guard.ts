import type { KeyPress } from "../../desktop-host.ts";
import { isEditingKey, modifierKeys } from "../browser-keys.ts";
import { afterEvent, holdDefault } from "./held-default.ts";
import { findTextField } from "./text-field.ts";

/**
 * Reports Escape, the function keys and the keys with Ctrl, Alt or Meta, and whether the page made
 * use of them, and keeps from the browser what is not for editing.
 */
export function guardKeys(report: (press: KeyPress, handled: boolean) => void): void {
  addEventListener(
    "keydown",
    (event) => {
      const press = readKeyPress(event);
      if (event.getModifierState("AltGraph") || modifierKeys.test(press.key)) return;
      const isEditing = isEditingKey(press);
      const isLeftToBrowser = isEditing && !selectsWholePage(press, event);
      const wasHandled = isLeftToBrowser ? () => event.defaultPrevented : holdDefault(event);
      if (!isEditing || press.key === "Escape" || press.ctrl) {
        afterEvent(() => report(press, wasHandled() || isEditing));
      }
    },
    true,
  );
}

export function readKeyPress(event: KeyboardEvent): KeyPress {
  // AltGraph types letters, though it also counts as Ctrl and Alt.
  const isLetter = event.getModifierState("AltGraph");
  return {
    key: getKeyName(event),
    ctrl: event.ctrlKey && !isLetter,
    alt: event.altKey && !isLetter,
    shift: event.shiftKey,
    meta: event.metaKey,
    composing: event.isComposing,
  };
}

/** Outside of a field, "select all" would mark every text of the interface. */
function selectsWholePage({ key, ctrl }: KeyPress, event: KeyboardEvent): boolean {
  return ctrl && /^a$/i.test(key) && !findTextField(event);
}

/** On keyboards for other scripts, commands go by the Latin letter of the key. */
function getKeyName({ key, code }: KeyboardEvent): string {
  const letter = /^Key([A-Z])$/.exec(code)?.[1];
  return letter && !/^[ -~]+$/.test(key) ? letter.toLowerCase() : key;
}
