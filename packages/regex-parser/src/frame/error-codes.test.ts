/*
 * Checks that no two names in the error table share a number, by comparing distinct values with
 * names.
 */
import { expect, it } from "vitest";
import { ParserErrorCode } from "./error-codes.ts";

it("gives every error a number of its own", () => {
  const numbers = new Set<number>(Object.values(ParserErrorCode));
  expect(numbers.size).toBe(149);
  expect(Object.keys(ParserErrorCode)).toHaveLength(149);
  expect([1000, 1112, 1202].map((number) => numbers.has(number))).toEqual([true, false, false]);
});
