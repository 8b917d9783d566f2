/*
 * Checks how appendToLabel merges neighbouring tokens into pairs of indexes.
 */
import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { appendToLabel, createLabelParts } from "./label-parts.ts";

test("tokens that follow each other make one stretch of a label", () => {
  const { tokens } = parseRegex("abcdef", { flavor: "pcre2", flags: "" });
  const labelParts = createLabelParts(tokens);
  const label: number[] = [];
  // One earlier token has no text, so 2, 3, 4 and 6 have the places 1, 2, 3 and 5: the first three
  // merge into [1, 4], the last adds [5, 6].
  for (const index of [2, 3, 4, 6]) appendToLabel(label, labelParts, tokens[index]!);
  expect(label).toEqual([1, 4, 5, 6]);
});
