/*
 * Checks the sentence and the two displayed values of a failure together, one table row per case.
 * Each failure goes through describeQuizFailure and through both value components, whose static
 * markup is reduced to plain text before it is compared.
 */
import type { QuizFailure } from "@sievelab/schemas";
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { describeQuizFailure, type JudgedFailure } from "./describe-quiz-failure.ts";
import { ActualResult, ExpectedResult } from "./quiz-failure-value.tsx";

/**
 * The satisfies check holds these fields to QuizFailure but keeps their own types, so a row needs
 * to add just its kind, expected and actual.
 */
const shared = { message: "", input: "in", truncated: false } satisfies Partial<QuizFailure>;

/** What a failure shows, without its elements. */
const read = (failure: JudgedFailure) =>
  [ExpectedResult, ActualResult].map((Result) =>
    renderToStaticMarkup(<Result failure={failure} />)
      .replaceAll("</li><li>", ", ")
      .replace(/<[^>]*>/g, ""),
  );

// The two validation rows differ on purpose: where no match was wanted the result is a count, "1
// match", and where one was wanted it is the matched text, "i".
test.for<[failure: JudgedFailure, sentence: string, expected: string, actual: string]>([
  [
    { ...shared, kind: "count", expected: 0, actual: 3 },
    "We’re looking for no matches here, but your regex found 3 matches.",
    "No matches",
    "3 matches",
  ],
  [
    { ...shared, kind: "validation", expected: false, actual: ["in"] },
    "We’re looking for no matches here, but your regex found a match.",
    "No matches",
    "1 match",
  ],
  [
    { ...shared, kind: "validation", expected: true, actual: ["i"] },
    "We’re looking for a match of the whole input, but yours matched only part of it.",
    "in",
    "i",
  ],
  [
    { ...shared, kind: "captures", expected: ["a", null], actual: [] },
    "We’re looking for the captured text below, but your regex didn’t capture it.",
    "a, Nothing captured",
    "No captures",
  ],
  [
    { ...shared, kind: "replacement", expected: "x", actual: "" },
    "We’re looking for the text below after replacement, but yours removed everything.",
    "x",
    "An empty string",
  ],
])("%j", ([failure, sentence, expected, actual]) => {
  expect(describeQuizFailure(failure)).toBe(sentence);
  // The order follows the component array in read: the expected value first, then the actual one.
  expect(read(failure)).toEqual([expected, actual]);
});
