/*
 * Runs findMatches on the host's RegExp and decodes its packed result through MatchResult, so
 * offsets and decoding are checked together. The cases cover stepping over empty matches, errors,
 * hosts without match indices, and memory use.
 */
import { expect, test } from "vitest";
import { MatchResult } from "../match-result.ts";
import { measureGrowth } from "../shared/measure-growth.ts";
import { findMatches } from "./find-matches.ts";

const family = "👩‍👦";

// An empty match moves lastIndex on by hand: after [0, 0] in "bab" the search resumes at 1. Over
// the emoji, two code units long, u and v step from 0 to 2, while without them the step is 1 and
// [1, 1] lies inside the pair.
test.each<[string, string, string, [number, number][]]>([
  [
    "a*",
    "g",
    "bab",
    [
      [0, 0],
      [1, 2],
      [2, 2],
      [3, 3],
    ],
  ],
  ["a*", "", "bab", [[0, 0]]],
  ["b", "y", "bb", [[0, 1]]],
  [
    "b",
    "gy",
    "bbab",
    [
      [0, 1],
      [1, 2],
    ],
  ],
  [
    "a*",
    "gu",
    "😀",
    [
      [0, 0],
      [2, 2],
    ],
  ],
  [
    "a*",
    "gv",
    "😀",
    [
      [0, 0],
      [2, 2],
    ],
  ],
  [
    "a*",
    "g",
    "😀",
    [
      [0, 0],
      [1, 1],
      [2, 2],
    ],
  ],
  [String.raw`\p{RGI_Emoji}`, "gv", `x${family}`, [[1, 1 + family.length]]],
  ["x", "g", "bab", []],
])("/%s/%s over %s", (regex, flags, testString, expected) => {
  const result = new MatchResult(findMatches({ regex, flags, testString }), testString);
  expect(result.getMatchResult().map(([whole]) => [whole!.start, whole!.end])).toEqual(expected);
});

test("an error is about the pattern as it was typed", () => {
  // The \1 makes getCachedRegex put (?=) in front, but the bare pattern is compiled first, so the
  // message quotes it without that prefix.
  expect(() => findMatches({ regex: "*(a)\\1", flags: "g", testString: "" })).toThrow("/*(a)\\1/");
});

test("a host without match indices gives the texts of the groups", () => {
  const payload = { regex: "(a)|(b)", flags: "g", testString: "ab" };
  const [withIndices, without] = [true, false].map((hasIndices) =>
    new MatchResult(findMatches(payload, hasIndices), payload.testString).getMatchResult(),
  );
  const summary = (matches = withIndices) =>
    matches!.map((groups) => groups.map((group) => [group.isParticipating, group.content]));
  expect(summary(without)).toEqual(summary(withIndices));
  expect(without![1]![0]).toMatchObject({ start: 1, end: 2 });
  // Without indices the offsets of group 2 are packed as -1, which decode to null; only
  // fallbackContents still shows that it took part.
  expect(without![1]![2]).toMatchObject({ start: null, end: null, content: "b" });
  expect(withIndices![1]![2]).toMatchObject({ start: 1, end: 2 });
});

test("many patterns and texts leave the memory as full as it was", () => {
  const run = (index: number) =>
    findMatches({
      regex: `(?<n${index}>a)|\\w${index}`,
      flags: "g",
      // The rounds together would hold twenty times as much as may be left.
      testString: `${index}${"b".repeat(30_000)}`,
    });
  // A new index changes the pattern, so the single cached expression is replaced instead of being
  // reused.
  expect(measureGrowth(run)).toBeLessThan(1_000_000);
});
