/*
 * Checks how the text of a custom property becomes a number or stays text, and which reads the
 * cache answers without asking for computed styles again.
 */
import { afterEach, expect, test, vi } from "vitest";
import { clearCssVariables, getCssVariable, parseCssValue } from "./css-variables.ts";

afterEach(() => vi.unstubAllGlobals());

test.each([
  ["250ms", 250],
  ["0.2s", 200],
  ["1.5rem", 1.5],
  ["240px", 240],
  ["10", 10],
  ["#fff", "#fff"],
  ["50%", "50%"],
  ["", ""],
])("%j is read as %j", (text, value) => {
  expect(parseCssValue(text)).toBe(value);
});

test("the fifty values used last are remembered until they may have changed", () => {
  const getPropertyValue = vi.fn((name: string) => name.slice(2));
  vi.stubGlobal("document", {});
  vi.stubGlobal("getComputedStyle", () => ({ getPropertyValue }));
  const read = (numbers: number[]) => {
    // Cleared for each round, so the returned names are the cache misses of that round alone.
    getPropertyValue.mockClear();
    for (const number of numbers) expect(getCssVariable(`--${number}`)).toBe(number);
    return getPropertyValue.mock.calls.map(([name]) => name);
  };
  const fifty = Array.from({ length: 50 }, (_, index) => index);
  expect(read(fifty)).toHaveLength(50);
  // Reading 0 makes it the newest, so 50 pushes out 1 instead; 0 is still there, and 1 must be
  // computed again.
  expect(read([0, 50, 0, 1])).toEqual(["--50", "--1"]);
  clearCssVariables();
  expect(read([0])).toEqual(["--0"]);
});
