import { deleteCharBackwardStrict, insertNewline, standardKeymap } from "@codemirror/commands";
import type { KeyBinding } from "@codemirror/view";

/*
 * The editor's own Enter copies the indentation of the line and drops the blanks after the cursor,
 * and its Backspace takes several blanks at once. That helps with programs; here every character
 * of a text counts, and a key changes what it says and no more.
 */
const exactKeys: readonly KeyBinding[] = [
  { key: "Enter", run: insertNewline, shift: insertNewline },
  { key: "Backspace", run: deleteCharBackwardStrict, shift: deleteCharBackwardStrict },
];

/** Moving, selecting, deleting and line breaks. */
export const textKeymap: readonly KeyBinding[] = [...exactKeys, ...standardKeymap];
