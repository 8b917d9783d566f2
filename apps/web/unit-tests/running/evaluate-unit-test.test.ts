/*
 * Holds the judge against hand-made matches, without an engine. Each row of the table gives a
 * check, a match or null, and the verdict as a short tuple: the error, then the actual text if
 * there was a comparison.
 */
import type { UnitTest } from "@sievelab/schemas";
import { expect, test } from "vitest";
import type { MatchGroup } from "../../engines/index.ts";
import { evaluateUnitTest } from "./evaluate-unit-test.ts";

/** A match by the texts of its groups; null took no part. */
function createMatch(...contents: (string | null)[]): MatchGroup[] {
  // The place in the list becomes the group number, so the first text is the whole match.
  // `createMatch("a", null)` gives group 0 with "a" and a group 1 that took no part, whose content
  // is "" as for an empty capture.
  return contents.map((content, groupNum) => ({
    match: 0,
    groupNum,
    content: content ?? "",
    isParticipating: content !== null,
    start: null,
    end: null,
  }));
}

type Check = [UnitTest["target"], UnitTest["criteria"], compareString?: string];

/**
 * The tuple has one entry without a comparison and two with one, so `[null]` also demands that a
 * pass brings no comparison.
 */
function judge(
  [target, criteria, compareString = ""]: Check,
  match: MatchGroup[] | null,
): [error: string | null, actual?: string | null] {
  const matches = match ? [match] : [];
  const { error, comparison } = evaluateUnitTest({ target, criteria, compareString }, matches, {
    1: 1,
    2: "year",
  });
  // A comparison must hand back the compare string unchanged. Without one the string is compared
  // with itself, which holds.
  expect(comparison?.expected ?? compareString).toBe(compareString);
  return comparison ? [error, comparison.actual] : [error];
}

const noMatch = "The regex did not match the subject string.";
const missing = (group: number) =>
  `Group ${group} no longer exists in the pattern or did not participate in the match`;

// An empty match is still a match, while null stands for none. The rows with an empty compare
// string show that a group without part fails even though its content "" would end with "".
test.each<[Check, MatchGroup[] | null, ReturnType<typeof judge>]>([
  [["regex", "DOES_MATCH"], createMatch(""), [null]],
  [["regex", "DOES_MATCH"], null, ["Expected regex to match, but did not."]],
  [["regex", "DOES_NOT_MATCH"], null, [null]],
  [["regex", "DOES_NOT_MATCH"], createMatch(""), ["Expected regex to not match, but did."]],

  [["full-match", "EQUALS", "ab"], createMatch("ab"), [null]],
  [
    ["full-match", "EQUALS", "ab"],
    createMatch("Ab"),
    ["Group 0 (full match) did not equal the expected value.", "Ab"],
  ],
  [
    [1, "CONTAINS", "c"],
    createMatch("ab", "ab"),
    ["Group 1 did not contain the expected value.", "ab"],
  ],
  [
    [2, "STARTS_WITH", "b"],
    createMatch("ab", "a", "ab"),
    ["Group 2 (year) did not start with the expected value.", "ab"],
  ],
  [
    [1, "ENDS_WITH", "a"],
    createMatch("ab", "ab"),
    ["Group 1 did not end with the expected value.", "ab"],
  ],
  [[1, "EQUALS", "a"], null, [noMatch, null]],
  [[1, "ENDS_WITH"], createMatch("a", ""), [null]],
  [[1, "ENDS_WITH"], createMatch("a", null), [missing(1), null]],
  [[3, "CONTAINS"], createMatch("a", "b"), [missing(3), null]],

  [[1, "IS_NULL"], createMatch("a", null), [null]],
  [[3, "IS_NULL"], createMatch("a"), [null]],
  [
    [1, "IS_NULL"],
    createMatch("a", ""),
    ["Group 1 was not expected to participate in the match but did anyway"],
  ],
  [[1, "IS_NULL"], null, [noMatch]],
])("%j", (check, match, verdict) => {
  expect(judge(check, match)).toEqual(verdict);
});

test("every capture of a group must pass, and the first that does not is told of", () => {
  // All three captures get group number 1. Against "1" the first passes and "a" fails, so "a" is
  // reported and "2" is not.
  const [whole, ...captures] = createMatch("1a2", "1", "a", "2");
  const match = [whole!, ...captures.map((capture) => ({ ...capture, groupNum: 1 }))];
  expect(judge([1, "EQUALS", "1"], match)).toEqual([
    "Group 1 did not equal the expected value.",
    "a",
  ]);
  // Every string contains the empty one, so all three captures pass.
  expect(judge([1, "CONTAINS", ""], match)).toEqual([null]);
});
