/*
 * Checks how key presses are compared with accelerators, how menus show these, and which keys are
 * left to the browser. The tests write a press as words, which `press` turns into the object that
 * the code under test takes.
 */
import { expect, test } from "vitest";
import type { KeyPress } from "../desktop-host.ts";
import { formatAccelerator, matchesAccelerator } from "./accelerators.ts";
import { isEditingKey } from "./browser-keys.ts";

/** Reads keys as a person would write them, such as "ctrl shift Delete". */
function press(text: string): KeyPress {
  const names = text.split(" ");
  const has = (name: string) => names.includes(name);
  const modifiers = { ctrl: has("ctrl"), alt: has("alt"), shift: has("shift"), meta: has("meta") };
  // The last word is the key and keeps its case, so "shift A" gives the key "A" with Shift held.
  return { ...modifiers, key: names.at(-1) ?? "", composing: false };
}

// Modifiers must agree exactly, so a further Alt prevents a match. Plus is the exception: it
// matches "=" without Shift and "+" with it.
test.each([
  ["CmdOrCtrl+Shift+S", "ctrl shift S", true],
  ["CmdOrCtrl+Shift+S", "ctrl s", false],
  ["CmdOrCtrl+S", "ctrl alt s", false],
  ["CmdOrCtrl+Plus", "ctrl =", true],
  ["CmdOrCtrl+Plus", "ctrl shift +", true],
  ["CmdOrCtrl+-", "ctrl -", true],
  ["Ctrl+Shift+Tab", "ctrl shift Tab", true],
  ["F11", "F11", true],
])("%s and the keys %s: %s", (accelerator, keys, matches) => {
  expect(matchesAccelerator(accelerator, press(keys))).toBe(matches);
});

test("menus show the keys one by one", () => {
  expect(formatAccelerator("CmdOrCtrl+Shift+S")).toBe("Ctrl Shift S");
  expect(formatAccelerator("CmdOrCtrl+Plus")).toBe("Ctrl +");
});

test("only keys that edit text or move within the page are left to the browser", () => {
  const left =
    "a,shift A,Enter,Escape,Tab,shift Tab,ctrl c,ctrl v,ctrl shift V,ctrl z,ctrl shift Z,ctrl ArrowLeft,ctrl Backspace,ctrl shift End,shift F10";
  const kept =
    "ctrl t,ctrl n,ctrl shift N,ctrl w,ctrl Tab,ctrl PageUp,ctrl shift Delete,ctrl shift C,alt ArrowLeft,alt Home,alt f,F1,F10,F12,shift Escape,ctrl +,ctrl 0,meta c";
  const isLeft = (keys: string) => isEditingKey(press(keys));
  // Comparing the keys that went wrong with an empty list makes a failure name them.
  expect(left.split(",").filter((keys) => !isLeft(keys))).toEqual([]);
  expect(kept.split(",").filter(isLeft)).toEqual([]);
});
