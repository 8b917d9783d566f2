/*
 * Checks rounding at halves and below 0, and how a parameter is read, replaced and clamped.
 */
import { expect, test } from "vitest";
import { parseIntegerParam, roundNonNegative } from "./numbers.ts";

test("halves are rounded up and nothing falls below 0", () => {
  expect([2.5, 2.4, 0.5, -0.4, -3].map(roundNonNegative)).toEqual([3, 2, 1, 0, 0]);
});

// In the last row null gives the fallback 0, which `min` then raises to 1.
test.each([
  ["12", { fallback: 1, min: 1, max: 10 }, 10],
  ["7", { fallback: 1 }, 7],
  ["abc", { fallback: 1, min: 1, max: 10 }, 1],
  ["2.5", { fallback: 1 }, 1],
  [null, { fallback: 0, min: 1 }, 1],
])("the parameter %j within %j is %j", (value, options, expected) => {
  expect(parseIntegerParam(value, options)).toBe(expected);
});
