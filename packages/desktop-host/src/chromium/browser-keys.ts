import type { KeyPress } from "../desktop-host.ts";

const cursorKeys = /^(Arrow|Home$|End$|Page|Backspace$|Delete$|Insert$|Enter$|Tab$)/;
export const modifierKeys = /^(Control|Alt|AltGraph|Shift|Meta|CapsLock)$/;

export function isPasteKey({ key, ctrl, shift }: KeyPress): boolean {
  return ctrl ? /^v$/i.test(key) : shift && key === "Insert";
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
