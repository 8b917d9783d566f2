/*
 * Checks how parameters are laid over a base query: one value replaces all repeats, so b=1 and b=2
 * become b=3.
 */
import { expect, test } from "vitest";
import { buildQueryString } from "./build-query-string.ts";

test.each([
  [{ a: [1, null, 2] }, "", "a=1&a=2"],
  [{ a: [], b: null }, "a=1&b=2&c=3", "c=3"],
  [{ a: "" }, "", "a="],
  [{ a: true, b: "x y&" }, "", "a=true&b=x+y%26"],
  [{ b: 3 }, "a=1&b=1&c=1&b=2", "a=1&b=3&c=1"],
  [{}, "a=1", "a=1"],
  [{}, undefined, ""],
])("%j over %j", (parameters, base, query) => {
  expect(buildQueryString(parameters, base)).toBe(query);
});
