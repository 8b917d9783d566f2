/*
 * Checks which key presses matchesKeyPress takes for which shortcut, and which platform
 * detectPlatform finds. Presses are written as short texts that a helper turns into the fields of
 * a key event. One test also feeds the chords of the shortcuts back into the matcher to find those
 * that collide.
 */
import { SAVE_WORKSPACE, TOGGLE_SIDEBAR, UPDATE_WORKSPACE } from "@sievelab/shared";
import { expect, test } from "vitest";
import { matchesKeyPress } from "./key-press.ts";
import { detectPlatform, type Platform } from "./platform.ts";
import { getShortcutChord, type Shortcut } from "./shortcut.ts";
import { shortcuts } from "./shortcuts.ts";

/** Reads "Ctrl+Shift+x (KeyD)": held modifiers, the character typed, and maybe the key's place. */
function press(text: string) {
  // The capturing group keeps the place in the result: "Shift+Alt+Î (KeyD)" gives "Shift+Alt+Î"
  // and "KeyD". Without parentheses nothing is split off and code stays undefined.
  const [keys = "", code] = text.split(/ \((.*)\)/);
  const held = keys.split("+");
  const key = held.pop();
  return {
    key,
    code,
    metaKey: held.includes("Cmd"),
    ctrlKey: held.includes("Ctrl"),
    altKey: held.includes("Alt"),
    shiftKey: held.includes("Shift"),
  };
}

test.each<[Platform, Shortcut, string, boolean]>([
  ["OSX", shortcuts.previousTraceStep, "Cmd+ArrowLeft", true],
  ["OSX", shortcuts.previousTraceStep, "Cmd+Shift+ArrowLeft", false],
  ["WINDOWS", shortcuts.previousTraceStep, "Ctrl+ArrowLeft", true],
  ["WINDOWS", shortcuts.previousTraceStep, "Cmd+ArrowLeft", false],
  ["OSX", shortcuts.showDebugger, "Shift+Alt+Î (KeyD)", true],
  ["WINDOWS", shortcuts.showDebugger, "Shift+Alt+D", true],
  ["WINDOWS", shortcuts.showShortcuts, "Shift+? (Slash)", true],
  ["WINDOWS", shortcuts.showShortcuts, "? (Comma)", true],
  ["WINDOWS", shortcuts.showShortcuts, "Ctrl+?", false],
  ["OSX", shortcuts.switchToSubst, "Ctrl+2", true],
  ["WINDOWS", shortcuts.switchToSubst, "Ctrl+2", false],
  ["WINDOWS", shortcuts.switchToSubst, 'Shift+Alt+" (Digit2)', true],
  ["WINDOWS", SAVE_WORKSPACE, "Ctrl+s", false],
])("on %s, %o is meant by %s: %s", (platform, shortcut, keys, expected) => {
  expect(matchesKeyPress(shortcut, press(keys), false, platform)).toBe(expected);
});

test("only some shortcuts work while a text is typed", () => {
  expect(matchesKeyPress(shortcuts.leftArrow, press("ArrowLeft"), true)).toBe(false);
  expect(matchesKeyPress(shortcuts.formatRegex, press("Shift+Alt+F"), true)).toBe(true);
});

test.each<Platform>(["OSX", "WINDOWS"])(
  "on %s, no keys mean two things in one place",
  (platform) => {
    const inMenus = [SAVE_WORKSPACE, UPDATE_WORKSPACE, TOGGLE_SIDEBAR.left, TOGGLE_SIDEBAR.right];
    // A shortcut with an accelerator never matches, so it is cleared in the menus' copies;
    // otherwise a clash with them would go unseen.
    const all: Shortcut[] = [
      ...Object.values(shortcuts),
      ...inMenus.map((shortcut) => ({ ...shortcut, accelerator: undefined })),
    ];
    const meant = all.map((shortcut) => {
      // The empty press supplies false for the modifiers that a chord leaves out.
      const keys = { ...press(""), ...getShortcutChord(shortcut, platform) };
      // A shortcut is compared with itself too, so a single name is no clash; only names joined by
      // "and" are.
      const others = all.filter((other) => matchesKeyPress(other, keys, false, platform));
      return others.map(({ name }) => name).join(" and ");
    });
    // Both halves of a clash give the same text, because the filter keeps the order of the list,
    // and the set merges them into one.
    const inCommon = new Set(meant.filter((names) => names.includes(" and ")));
    expect([...inCommon]).toEqual(["runTextPipeline and runUnitTests"]);
  },
);

test("an event without a key is no shortcut", () => {
  // With code undefined on both sides, a chord without a code must not match just because the two
  // are equal.
  const event = { ...press("x"), key: undefined, code: undefined };
  expect(Object.values(shortcuts).filter((each) => matchesKeyPress(each, event, false))).toEqual(
    [],
  );
});

// Whatever does not mention Mac counts as WINDOWS, Linux included.
test.each([
  [{ userAgent: "Mozilla/5.0 (X11; Linux x86_64)" }, "WINDOWS"],
  [{ userAgent: "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)" }, "OSX"],
  [{ userAgent: "", userAgentData: { platform: "macOS" } }, "OSX"],
])("%j is %s", (browser, platform) => {
  expect(detectPlatform(browser)).toBe(platform);
});
