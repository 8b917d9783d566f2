/*
 * Checks where the selection lands for given option indexes, a selected index and a step; the gaps
 * in 1, 4, 6 show that the function works on places in the array, not on the numbers.
 */
import { expect, test } from "vitest";
import { findNextSelection } from "./move-selection.ts";

test.each([
  ["one step goes round at the end", [1, 4, 6], 6, 1, 1],
  ["and at the start", [1, 4, 6], 1, -1, 6],
  ["a page stops at the end", [1, 4, 6], 4, 8, 6],
  ["down from a hidden option begins at the first", [1, 4, 6], 5, 1, 1],
  ["up from a hidden option begins at the last", [1, 4, 6], 5, -1, 6],
  ["a page up from a hidden option begins at the first", [1, 4, 6], 5, -8, 1],
  ["nothing is selected in an empty list", [], -1, 1, undefined],
])("%s", (_, indexes, selected, step, next) => {
  expect(findNextSelection(indexes, selected, step)).toBe(next);
});
