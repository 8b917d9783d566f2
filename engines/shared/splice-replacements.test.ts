/*
 * Checks that ready-made replacements are joined with the text around them, or without it when
 * extracting.
 */
import { expect, test } from "vitest";
import { spliceReplacements } from "./splice-replacements.ts";

test("puts each text in the place of its match, or joins the texts alone", () => {
  // Covers an insertion at either end, a deletion and a longer text: `bc` at 1 to 3 goes, `e` at 4
  // to 5 becomes `EEE`, and a, d and f stay.
  const precomputedReplacements = [
    { start: 0, end: 0, replacement: "<" },
    { start: 1, end: 3, replacement: "" },
    { start: 4, end: 5, replacement: "EEE" },
    { start: 6, end: 6, replacement: ">" },
  ];
  const payload = { regex: "", flags: "", delimiter: "/", testString: "abcdef", substString: "" };
  const splice = (replacements: typeof precomputedReplacements, extractionMode = false) =>
    spliceReplacements({ ...payload, precomputedReplacements: replacements }, { extractionMode })
      .result;
  expect(splice(precomputedReplacements)).toBe("<adEEEf>");
  expect(splice(precomputedReplacements, true)).toBe("<EEE>");
  expect(splice([])).toBe("abcdef");
});
