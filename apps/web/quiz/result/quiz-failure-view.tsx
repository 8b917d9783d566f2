/*
 * Lays out the notice for a failed check in one of two forms. A restriction failure shows its
 * message and the user's flags or expression; the other kinds add a sentence, the test input, the
 * wanted result and the actual one. The early return for restrictions also narrows the failure to
 * the type that describeQuizFailure and the two value components accept.
 */
import type { QuizFailure, QuizSolution } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { LazyMarkdownContainer } from "../../ui/index.ts";
import { describeQuizFailure } from "./describe-quiz-failure.ts";
import { LoadInEditorLink } from "./load-in-editor-link.tsx";
import { ActualResult, ExpectedResult } from "./quiz-failure-value.tsx";
import styles from "./quiz-failure-view.module.css";
import { QuizNotice } from "./quiz-notice.tsx";
import { QuizSample } from "./quiz-sample.tsx";

interface QuizFailureViewProps {
  failure: QuizFailure;
  taskType: string;
  /** The answer that failed. */
  answer?: QuizSolution;
}

/** Says why an answer failed, with the text that caught it and what was wanted there. */
export function QuizFailureView({ failure, taskType, answer }: QuizFailureViewProps) {
  const { message, input, truncated } = failure;
  // Here input holds the user's own flags or expression, not a test text, and there is no expected
  // or actual to show. Empty flags read "No flags selected"; for an empty expression emptyMessage
  // stays undefined, so QuizSample falls back to "An empty string".
  if (failure.kind === "restriction") {
    const isFlags = failure.subject === "flags";
    return (
      <QuizNotice title={t("Not quite yet!")}>
        <LazyMarkdownContainer>{message}</LazyMarkdownContainer>
        <dl className={styles.results}>
          <div>
            <dt>{isFlags ? t("Your flags") : t("Your expression")}</dt>
            <dd>
              <QuizSample
                value={input}
                emptyMessage={isFlags ? t("No flags selected") : undefined}
              />
            </dd>
          </div>
        </dl>
        {truncated && <p>{t("Some values are shortened or omitted for display.")}</p>}
      </QuizNotice>
    );
  }
  // The editor link passes input on as the test string, so it needs the whole text: it appears
  // only when nothing was truncated and an answer was given. A truncated failure gets the note
  // about shortened values instead.
  return (
    <QuizNotice title={t("Not quite yet!")}>
      <LazyMarkdownContainer>{message}</LazyMarkdownContainer>
      <p>{describeQuizFailure(failure)}</p>
      <dl className={styles.results}>
        <div>
          <dt>{t("For this input")}</dt>
          <dd>
            <QuizSample value={input} />
          </dd>
        </div>
        <div>
          <dt>
            {failure.kind === "replacement-options" ? t("Accepted results") : t("A passing result")}
          </dt>
          <dd>
            <ExpectedResult failure={failure} />
          </dd>
        </div>
        <div>
          <dt>{t("Your result")}</dt>
          <dd>
            <ActualResult failure={failure} />
          </dd>
        </div>
      </dl>
      {truncated && <p>{t("Some values are shortened or omitted for display.")}</p>}
      {!truncated && answer && (
        <LoadInEditorLink taskType={taskType} answer={answer} testString={input} />
      )}
    </QuizNotice>
  );
}
