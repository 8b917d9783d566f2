/*
 * Shows what came of the last check of an answer: a notice, a failure or a success. The outer
 * component deals with the state of the request, and the inner one picks a view by the status of
 * the verdict. What was sent is kept apart from what now stands in the fields, so a verdict stays
 * tied to the answer it was given for.
 */
import type { QuizSolution, QuizTask, QuizVerdict } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { RegexDisplay } from "../../regex-display/index.ts";
import { shallowEqual } from "../../store/index.ts";
import { RetryButton } from "../../ui/index.ts";
import type { QuizCheck } from "../task/use-quiz-submit.ts";
import styles from "./quiz-check-result.module.css";
import { QuizFailureView } from "./quiz-failure-view.tsx";
import { QuizNotice } from "./quiz-notice.tsx";
import { QuizPassedView } from "./quiz-passed-view.tsx";

/**
 * The keys come from the type of the verdict, so a new limit won't compile until it has a text.
 */
const limitTexts: Record<Extract<QuizVerdict, { status: "limited" }>["limit"], TextKey> = {
  time: "The engine needs a breather! This answer took too long. Try reducing backtracking.",
  memory: "This answer needs too much memory. Try reducing backtracking or the number of captures.",
  output:
    "That is a lot of output! Check how many matches or replacements your expression creates.",
};

interface QuizCheckResultProps {
  check: QuizCheck;
  /** As it is now. */
  answer: QuizSolution;
  task: QuizTask;
  onRetry: () => void;
  onShowStatistics: () => void;
}

/** What came of the last check; nothing while one runs. */
export function QuizCheckResult({ check, answer, task, ...actions }: QuizCheckResultProps) {
  const { data: verdict, error, isLoading, originalArgs } = check;
  // Tested before error and data, so no result is drawn beside a running check.
  if (isLoading) return null;
  if (error) {
    return (
      <QuizNotice title={t("Unable to check your answer")}>
        <p>
          {t("Your answer is safe here. The quiz could not check it right now. Try again shortly.")}
        </p>
        <RetryButton variant="ghost" onRetry={actions.onRetry} />
      </QuizNotice>
    );
  }
  // Nothing has been checked yet, so there is no verdict to show.
  if (!verdict || !originalArgs) return null;
  // The answer as sent. If "a+" was sent and the field now holds "a*", the two differ, "a+" is
  // shown as the previous answer, and the verdict below still speaks of "a+".
  const { body: checked } = originalArgs;
  return (
    <>
      {!shallowEqual(checked, answer) && (
        <p className={styles.checked}>
          {t("Previous answer")}
          <RegexDisplay
            {...checked}
            flavor="pcre2"
            substitution={task.taskType === "SUB" ? checked.substitution : undefined}
          />
        </p>
      )}
      <QuizVerdictView verdict={verdict} answer={checked} task={task} {...actions} />
    </>
  );
}

interface QuizVerdictViewProps extends Pick<QuizCheckResultProps, "task" | "onShowStatistics"> {
  verdict: QuizVerdict;
  /** The answer that was judged. */
  answer: QuizSolution;
}

function QuizVerdictView({ verdict, answer, task, onShowStatistics }: QuizVerdictViewProps) {
  if (verdict.status === "passed") {
    return (
      <QuizPassedView
        message={verdict.successMessage}
        taskNumber={task.taskNumber}
        onShowStatistics={onShowStatistics}
      />
    );
  }
  if (verdict.status === "failed") {
    const { failure } = verdict;
    // Gets the judged answer, not the one being typed, so that the failure and the regex belong
    // together.
    return <QuizFailureView failure={failure} taskType={task.taskType} answer={answer} />;
  }
  if (verdict.status === "limited") {
    return (
      <QuizNotice title={t("Execution limit reached")}>
        <p>{t(limitTexts[verdict.limit])}</p>
      </QuizNotice>
    );
  }
  // The three statuses above have returned, which leaves the verdict on an invalid expression. Its
  // offset is compared with undefined below, so position 0 is shown as well.
  const { message, offset } = verdict;
  return (
    <QuizNotice title={t("Invalid expression")}>
      <p>{t("The regex engine stumbled here. Check the syntax and give it another go.")}</p>
      <pre>{message}</pre>
      {offset !== undefined && <p>{t("At position {1}", offset)}</p>}
    </QuizNotice>
  );
}
