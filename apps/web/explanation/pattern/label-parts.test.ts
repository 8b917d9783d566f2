import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { getTokenClassName } from "../../regex-display/index.ts";
import { appendToLabel, createLabelParts } from "./label-parts.ts";

const parse = (regex: string) => parseRegex(regex, { flavor: "pcre2", flags: "" }).tokens;

test("tokens that follow each other make one stretch of a label", () => {
  const tokens = parse("abcdef").filter(({ string }) => string !== "");
  const labelParts = createLabelParts(tokens);
  const label: number[] = [];
  for (const index of [1, 2, 3, 5]) appendToLabel(label, labelParts, tokens[index]!);
  expect(label).toEqual([1, 4, 5, 6]);
});

test("a part of a label has the look of its token in the pattern", () => {
  const tokens = parse("((a)+|b{2}?)\\1[x\\d-z]*)");
  const { parts } = createLabelParts(tokens);
  expect(parts.map((part) => part.text).join("")).toBe("((a)+|b{2}?)\\1[x\\d-z]*)");
  expect(parts.map((part) => getTokenClassName(part))).toEqual(
    tokens.filter(({ string }) => string !== "").map((token) => getTokenClassName(token)),
  );
});
