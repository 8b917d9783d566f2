/*
 * Runs a table of chords through the spoken labels and the `aria-keyshortcuts` value. A row gives
 * the same chord for macOS and the other systems, so what differs between the two `debug` rows
 * comes from the platform alone.
 */
import { expect, test } from "vitest";
import { formatAriaKeyShortcuts, getKeyLabels, type ShortcutChords } from "./key-names.ts";

const debug = { key: "d", altKey: true, shiftKey: true };
const all = { key: "k", ctrlKey: true, altKey: true, shiftKey: true, metaKey: true };
const space = { key: " ", ctrlKey: true };
/**
 * "+" also separates keys: the label keeps it, while the aria value has to spell it out.
 */
const zoom = { key: "+", metaKey: true };

test.each([
  ["WINDOWS", debug, "Shift + Alt + D", "Shift+Alt+d"],
  ["OSX", debug, "Option + Shift + D", "Alt+Shift+d"],
  ["WINDOWS", space, "Control + Space", "Control+Space"],
  ["OSX", zoom, "Command + +", "Meta+Plus"],
  ["OSX", all, "Control + Option + Shift + Command + K", "Control+Alt+Shift+Meta+k"],
  ["WINDOWS", { key: "F2" }, "F2", "F2"],
  ["WINDOWS", { key: "Escape" }, "Escape", "Escape"],
] as const)("on %s the keys of a shortcut are named in order", (platform, chord, read, aria) => {
  const shortcut: ShortcutChords = { osx: chord, fallback: chord };
  expect(
    getKeyLabels(shortcut, platform)
      .map(({ label }) => label)
      .join(" + "),
  ).toBe(read);
  expect(formatAriaKeyShortcuts(shortcut, platform)).toBe(aria);
});
