/*
 * Checks the way from flag letters through packed matches to replaced text, and how failures are
 * worded on that way. Flag bits and offsets are compared number by number, so a change in the
 * packing shows here. The last test runs many different patterns and texts and measures what stays
 * behind in memory.
 */
import { expect, test } from "vitest";
import { MatchResult } from "../match-result.ts";
import { measureGrowth } from "../shared/measure-growth.ts";
import { findMatches } from "./find-matches.ts";
import { withStackErrors } from "./java-errors.ts";
import { getJavaFlagBits } from "./java-flags.ts";
import { substitute } from "./substitute.ts";

test("flag letters become Java's flag bits", () => {
  // g adds nothing; the others add up as 2 + 8 + 32 + 4 + 1 + 256 = 303.
  expect(getJavaFlagBits("gimsxdU")).toBe(303);
  expect(getJavaFlagBits("u")).toBe(64);
  expect(() => getJavaFlagBits("gy")).toThrow(/^Unknown java flag y$/);
});

// The first two are recognised after lower-casing, joining white space and dropping a full stop;
// the third matches no known wording and comes through unchanged.
test.each([
  [new RangeError("Maximum call stack size exceeded."), "JAVA_STACK_ERROR"],
  [new Error("too  much\nrecursion"), "JAVA_STACK_ERROR"],
  [new Error("No group 5"), "No group 5"],
])("%o is told as %s", (error, message) => {
  const fail = () => {
    throw error;
  };
  expect(() => withStackErrors(fail)).toThrow(message);
});

test("packs matches, groups without part and no match at all", () => {
  // The emoji takes two code units, 3 and 4, so the second match lies at 5 to 6; its group took no
  // part and has -1 twice.
  const testString = "ab \u{1f600}b";
  const result = findMatches({ regex: "(a)?b", flags: "g", testString });
  expect(result).toEqual({
    offsets: Int32Array.of(0, 2, 0, 1, 5, 6, -1, -1),
    matchGroupOffsets: Uint32Array.of(0, 2, 4),
    groupNums: Uint32Array.of(0, 1, 0, 1),
  });
  expect(new MatchResult(result, testString).getMatch(1)).toMatchObject([
    { content: "b" },
    { isParticipating: false },
  ]);
  // Without a match the layout still has its leading 0, the end of an empty list.
  expect(findMatches({ regex: "(x)", flags: "", testString })).toEqual({
    offsets: new Int32Array(),
    matchGroupOffsets: Uint32Array.of(0),
    groupNums: new Uint32Array(),
  });
});

// The hyphen lies between the matches "ab" and "cb" and is kept. A backslash before $ or a digit
// makes that character plain text, so `\1` is no group.
test.each([
  ["<$1>", "<a>-<c>"],
  [String.raw`\$1`, "$1-$1"],
  [String.raw`\\$1`, String.raw`\a-\c`],
  [String.raw`\1`, "1-1"],
  [String.raw`\n\x41\u0042`, "\nAB-\nAB"],
  ["it's", "it's-it's"],
])("the replacement %j gives %j", (substString, expected) => {
  const payload = { regex: "(.)b", flags: "g", testString: "ab-cb", delimiter: '"', substString };
  expect(substitute(payload, {})).toEqual({ result: expected, replacements: 2 });
});

test("extraction gives the replacements alone; what is wrong is said in the same words as in a match", () => {
  const payload = { regex: "b(.)", flags: "g", testString: "abc bd", delimiter: '"' };
  const extract = (substString: string, regex = payload.regex) =>
    substitute({ ...payload, regex, substString }, { extractionMode: true });
  expect(extract("[$1]")).toEqual({ result: "[c][d]", replacements: 2 });
  // The pattern is compiled before the replacement is looked at, so its fault is the one told.
  expect(() => extract("", "(")).toThrow("Unclosed group near index 1");
  expect(() => findMatches({ ...payload, regex: "(" })).toThrow("Unclosed group near index 1");
  expect(() => extract("$1\\")).toThrow(/^Invalid escape/);
  expect(() => extract("$2")).toThrow("No group 2");
});

test("many patterns and texts leave the memory as full as it was", () => {
  // Pattern and text both change with each round, so nothing held for the previous round can be
  // used again.
  const run = (index: number) =>
    findMatches({
      regex: `(?<n${index}>a)|\\w${index}`,
      flags: "g",
      // The rounds together would hold twenty times as much as may be left.
      testString: `${index}${"b".repeat(30_000)}`,
    });
  expect(measureGrowth(run)).toBeLessThan(1_000_000);
});
