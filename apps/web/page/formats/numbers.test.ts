import { expect, test } from "vitest";
import { formatOrdinal, parseIntegerParam, roundNonNegative } from "./numbers.ts";

test("ordinals are those of English", () => {
  const places = [0, 1, 2, 3, 4, 11, 12, 13, 21, 22, 23, 100, 101, 111, 112, -1];
  expect(places.map(formatOrdinal).join(" ")).toBe(
    "0th 1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 23rd 100th 101st 111th 112th -1th",
  );
});

test("halves are rounded up and nothing falls below 0", () => {
  expect([2.5, 2.4, 0.5, -0.4, -3].map(roundNonNegative)).toEqual([3, 2, 1, 0, 0]);
});

test.each([
  ["12", { fallback: 1, min: 1, max: 10 }, 10],
  ["7", { fallback: 1 }, 7],
  ["abc", { fallback: 1, min: 1, max: 10 }, 1],
  ["2.5", { fallback: 1 }, 1],
  [null, { fallback: 0, min: 1 }, 1],
])("the parameter %j within %j is %j", (value, options, expected) => {
  expect(parseIntegerParam(value, options)).toBe(expected);
});
