import type { KeyPress } from "../desktop-host.ts";

const cursorKeys = /^(Arrow|Home$|End$|Page|Backspace$|Delete$|Insert$|Enter$|Tab$)/;
export const modifierKeys = /^(Control|Alt|AltGraph|Shift|Meta|CapsLock)$/;

/** The browser goes by the key's code, 86 for "v" and 45 for "Insert", whatever its name says. */
export function isPasteKey({ ctrl, shift }: KeyPress, keyCode: number): boolean {
  return (ctrl && keyCode === 86) || (shift && keyCode === 45);
}

/**
 * Whether the browser answers a key by editing text, moving within the page or a context menu. All other keys with
 * Ctrl, Alt or Meta, and the function keys, would open windows and panels of the browser.
 */
export function isEditingKey({ key, ctrl, alt, shift, meta }: KeyPress): boolean {
  // The browser's way to ask for a context menu.
  if (key === "F10" && shift && !ctrl && !alt && !meta) return true;
  if (/^F\d+$/.test(key) || (shift && key === "Escape")) return false;
  if (modifierKeys.test(key)) return true;
  if (!ctrl && !alt && !meta) return true;
  if (alt || meta) return false;
  if (cursorKeys.test(key)) return !/^(Tab|Page)/.test(key) && !(shift && key === "Delete");
  return (shift ? /^[vz]$/i : /^[acvxyz]$/i).test(key);
}
