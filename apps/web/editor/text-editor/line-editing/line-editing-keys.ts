/*
 * Keeps one table of whole-line commands with their keys and puts it to two uses. One function
 * hands out the entries with their descriptions translated at each call, while the keymap is built
 * from the same entries once, when the module loads. An entry added to the table therefore turns
 * up in both, and the keys shown cannot drift from the keys that work.
 */
import { deleteLine, selectLine } from "@codemirror/commands";
import type { Command, KeyBinding } from "@codemirror/view";
import { type TextKey, t } from "@sievelab/translations";
import { getShortcutChord, type KeyChord, type Shortcut } from "../../../shortcuts/index.ts";
import { copyLinesDown, copyLinesUp, moveLinesDown, moveLinesUp } from "./line-commands.ts";

/** A command that works on whole lines, and its keys. */
export interface LineEditingShortcut {
  shortcut: Shortcut;
  /**
   * A translation key in the table, but the translated text in what getLineEditingShortcuts
   * returns.
   */
  description: TextKey;
  command: Command;
}

function arrowShortcut(name: string, key: "ArrowUp" | "ArrowDown", shiftKey: boolean): Shortcut {
  const chord = { key, altKey: true, shiftKey };
  return { name, osx: chord, fallback: chord };
}

/**
 * Moving and copying use the commands of line-commands.ts, which leave Windows line breaks whole;
 * selecting and deleting use the editor's own.
 */
const lineShortcuts: readonly LineEditingShortcut[] = [
  {
    shortcut: arrowShortcut("moveLineUp", "ArrowUp", false),
    description: "Move lines up",
    command: moveLinesUp,
  },
  {
    shortcut: arrowShortcut("moveLineDown", "ArrowDown", false),
    description: "Move lines down",
    command: moveLinesDown,
  },
  {
    shortcut: arrowShortcut("copyLineUp", "ArrowUp", true),
    description: "Duplicate lines up",
    command: copyLinesUp,
  },
  {
    shortcut: arrowShortcut("copyLineDown", "ArrowDown", true),
    description: "Duplicate lines down",
    command: copyLinesDown,
  },
  {
    shortcut: {
      name: "selectLine",
      osx: { key: "l", ctrlKey: true, shiftKey: false },
      fallback: { key: "l", altKey: true, shiftKey: false },
    },
    description: "Select lines",
    command: selectLine,
  },
  {
    shortcut: {
      name: "deleteLine",
      osx: { key: "k", metaKey: true, shiftKey: true },
      fallback: { key: "k", altKey: true, shiftKey: true },
    },
    description: "Delete lines",
    command: deleteLine,
  },
];

/** The keys that work on whole lines, with translated descriptions. */
export function getLineEditingShortcuts(): LineEditingShortcut[] {
  return lineShortcuts.map((each) => ({ ...each, description: t(each.description) }));
}

function toKeyName({ key, metaKey, ctrlKey, altKey, shiftKey }: KeyChord): string {
  // Modifiers that are not set leave false or undefined, which the filter drops: "k" with metaKey
  // and shiftKey becomes "Meta-Shift-k".
  return [metaKey && "Meta", ctrlKey && "Ctrl", altKey && "Alt", shiftKey && "Shift", key]
    .filter(Boolean)
    .join("-");
}

/** The same keys for the editor, as this platform has them. */
export const lineEditingKeymap: readonly KeyBinding[] = lineShortcuts.map(
  ({ shortcut, command }) => ({
    key: toKeyName(getShortcutChord(shortcut)),
    run: command,
    preventDefault: true,
  }),
);
