import type { UnitTest } from "@sievelab/schemas";
import type { CodeLines } from "./write-code.ts";

/** A language's line, or condition, for each way to judge a test. */
export type TestWords = {
  quote: (text: string) => string;
} & Record<UnitTest["criteria"], (expected: string, name: string) => string>;

/** What a language writes of one test; texts are quoted. */
export interface TestParts {
  test: UnitTest;
  /** Counted from 1. */
  number: number;
  name: string;
  text: string;
  expected: string;
  /** The group that is judged; 0 is the whole match. */
  group: number;
  /** A group is judged, and not whether there is a match at all. */
  isGrouped: boolean;
  /** The group's text is compared. */
  isCompared: boolean;
  /** The language's words for the criteria. */
  assertion: string;
}

/** A test's own name, or its number. */
export function getTestName({ description }: UnitTest, number: number): string {
  return description || `Test ${number}`;
}

export function writeTests(
  tests: readonly UnitTest[],
  words: TestWords,
  writeTest: (parts: TestParts) => CodeLines,
): CodeLines {
  return tests.flatMap((test, index) => {
    const number = index + 1;
    const name = words.quote(getTestName(test, number));
    const expected = words.quote(test.compareString);
    const isGrouped = test.target !== "regex";
    return writeTest({
      test,
      number,
      name,
      text: words.quote(test.testString),
      expected,
      group: typeof test.target === "number" ? test.target : 0,
      isGrouped,
      isCompared: isGrouped && test.criteria !== "IS_NULL",
      assertion: words[test.criteria](expected, name),
    });
  });
}
