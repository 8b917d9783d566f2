/*
 * Renders the two halves of a judged failure, what would have passed and what the answer gave, as
 * translated phrases or as quoted samples. Both components switch on the failure's kind, which
 * also narrows the types of expected and actual. Counts go through formatMatchCount, while texts
 * go through QuizSample or QuizSampleList, which have their own wording for null and empty values.
 */
import { t } from "@sievelab/translations";
import type { JudgedFailure } from "./describe-quiz-failure.ts";
import { formatMatchCount } from "./match-count.ts";
import { QuizSample, QuizSampleList } from "./quiz-sample.tsx";

interface FailureValueProps {
  failure: JudgedFailure;
}

/** What would have passed. */
export function ExpectedResult({ failure }: FailureValueProps) {
  switch (failure.kind) {
    case "presence":
      return failure.expected ? t("A match") : t("No matches");
    case "count":
      return formatMatchCount(failure.expected);
    case "validation":
      return failure.expected ? <QuizSample value={failure.input} /> : t("No matches");
    case "matches":
      return <QuizSampleList values={failure.expected} emptyMessage={t("No matches")} />;
    case "captures":
      return <QuizSampleList values={failure.expected} emptyMessage={t("No captures")} />;
    case "replacement":
      return <QuizSample value={failure.expected} />;
    case "replacement-options":
      return <QuizSampleList values={failure.expected} emptyMessage={t("No results")} />;
  }
}

/** What the answer gave. */
export function ActualResult({ failure }: FailureValueProps) {
  switch (failure.kind) {
    case "presence":
    case "count":
      return formatMatchCount(failure.actual);
    case "validation":
    case "matches": {
      // For matches, expected is a list; for validation it is a boolean, so each is tested in its
      // own way. With expected false and actual ["in"] the result reads "1 match". A truncated
      // list is shown as it is, because its length may fall short of the real count.
      const { expected, actual, truncated } = failure;
      // Where nothing was wanted, it does not matter what was found.
      const isWanted = Array.isArray(expected) ? expected.length > 0 : expected;
      return isWanted || truncated ? (
        <QuizSampleList values={actual} emptyMessage={t("No matches")} />
      ) : (
        formatMatchCount(actual.length)
      );
    }
    case "captures":
      return <QuizSampleList values={failure.actual} emptyMessage={t("No captures")} />;
    case "replacement":
    case "replacement-options":
      return <QuizSample value={failure.actual} />;
  }
}
