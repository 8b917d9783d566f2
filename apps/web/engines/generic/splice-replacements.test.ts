/*
 * Checks splicing with empty matches at both ends, a deletion, a text longer than its match, and
 * no matches at all.
 */
import { expect, test } from "vitest";
import { spliceReplacements } from "./splice-replacements.ts";

test("puts each text in the place of its match", () => {
  const replacements = [
    { start: 0, end: 0, replacement: "<" },
    { start: 1, end: 3, replacement: "" },
    { start: 4, end: 5, replacement: "EEE" },
    { start: 6, end: 6, replacement: ">" },
  ];
  // The slices between matches are "", "a", "d" and "f"; "bc" goes and "e" becomes "EEE".
  expect(spliceReplacements("abcdef", replacements)).toBe("<adEEEf>");
  expect(spliceReplacements("abcdef", [])).toBe("abcdef");
});
