/*
 * Checks that tokens in a row merge into one range of a label, and that parts keep the text and
 * class names of their tokens.
 */
import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { getTokenClassName } from "../../regex-display/index.ts";
import { appendLabelIndex, createLabelParts } from "./label-parts.ts";

const parse = (regex: string) => parseRegex(regex, { flavor: "pcre2", flags: "" }).tokens;

test("tokens that follow each other make one stretch of a label", () => {
  const labelParts = createLabelParts(parse("abcdef"));
  const label: number[] = [];
  // Index 1 opens the pair [1, 2], 2 and 3 move its end to 4, and 5 leaves a gap, so it opens a
  // second pair [5, 6].
  for (const index of [1, 2, 3, 5]) appendLabelIndex(label, labelParts.tokens[index]!, labelParts);
  expect(label).toEqual([1, 4, 5, 6]);
});

test("a part of a label has the look of its token in the pattern", () => {
  const { parts, tokens } = createLabelParts(parse("((a)+|b{2}?)\\1[x\\d-z]*)"));
  expect(parts.map((part) => part.text).join("")).toBe("((a)+|b{2}?)\\1[x\\d-z]*)");
  expect(parts.map((part) => getTokenClassName(part))).toEqual(
    tokens.map((token) => getTokenClassName(token)),
  );
});
