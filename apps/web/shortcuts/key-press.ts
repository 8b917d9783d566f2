import { PLATFORM, type Platform } from "./platform.ts";
import { getShortcutChord, type Shortcut } from "./shortcut.ts";

/** What counts of a key event. */
export interface KeyPress {
  /** Absent in the events by which the browser reports that it has filled in a form. */
  key?: string;
  code?: string;
  metaKey: boolean;
  ctrlKey: boolean;
  altKey: boolean;
  shiftKey: boolean;
}

/** Tells whether a key press is the shortcut's; `isTyping` when it goes into a text. */
export function matchesKeyPress(
  { overrideInput, accelerator, ...shortcut }: Shortcut,
  press: KeyPress,
  isTyping: boolean,
  platform: Platform = PLATFORM,
): boolean {
  if (accelerator || (isTyping && !overrideInput)) return false;
  const chord = getShortcutChord(shortcut, platform);
  const { key, code, metaKey = false, ctrlKey = false, altKey = false, shiftKey } = chord;
  return (
    press.metaKey === metaKey &&
    press.ctrlKey === ctrlKey &&
    press.altKey === altKey &&
    (shiftKey === undefined || press.shiftKey === shiftKey) &&
    ((code !== undefined && press.code === code) || press.key?.toLowerCase() === key.toLowerCase())
  );
}
