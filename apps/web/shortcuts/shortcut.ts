import type { KeyChord as ShownChord } from "../ui/index.ts";
import { PLATFORM, type Platform } from "./platform.ts";

/**
 * The keys of one platform. Shift may be up or down where `shiftKey` is left out; the other modifiers
 * must be up then.
 */
export interface KeyChord extends ShownChord {
  /** The key by its place on the keyboard: with Alt held, macOS types another character. */
  code?: string;
}

/** A command's keys, by a name that no other shortcut of the page has. */
export interface Shortcut {
  name: string;
  /** The keys on macOS. */
  osx: KeyChord;
  /** The keys on every other system. */
  fallback: KeyChord;
  /** Works in text inputs and code editors too. */
  overrideInput?: boolean;
  /** Set when the native menus own the keys; pages then leave them alone. */
  accelerator?: string;
}

/** The keys of a shortcut on this platform. */
export function getShortcutChord(shortcut: Shortcut, platform: Platform = PLATFORM): KeyChord {
  return platform === "OSX" ? shortcut.osx : shortcut.fallback;
}
