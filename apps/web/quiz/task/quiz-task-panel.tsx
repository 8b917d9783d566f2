/*
 * Hosts the editors for a task's answer and drives its check. The stored answer is parsed, and the
 * parse results of pattern and replacement decide whether it can run. useQuizSubmit takes that
 * verdict and returns the state of the check along with one submit function, shared by the
 * editors, the button and the retry. QuizCheckResult then reports the outcome.
 */
import type { QuizTask, RegexData } from "@sievelab/schemas";
import { getQuizScore } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { Check } from "lucide-react";
import { ActiveRegexInput } from "../../editor/pattern/index.ts";
import { ReplacementErrorBadge } from "../../match-information/index.ts";
import { useKeyboardAtStart } from "../../shortcuts/index.ts";
import {
  selectQuizTaskSolution,
  useAppSelector,
  useRegexParseSummary,
  useReplacementInputParser,
} from "../../store/index.ts";
import { SubstitutionInput } from "../../substitution/index.ts";
import {
  Button,
  LazyMarkdownContainer,
  MetaList,
  MetaListItem,
  PanelHeading,
} from "../../ui/index.ts";
import { difficultyLabels } from "../quiz-progress.ts";
import { QuizCheckResult } from "../result/quiz-check-result.tsx";
import { QuizAnswerView } from "./quiz-answer-view.tsx";
import styles from "./quiz-task-panel.module.css";
import { useQuizSubmit } from "./use-quiz-submit.ts";

interface QuizTaskPanelProps {
  task: QuizTask;
  /** Says how far the user is. */
  statusLabel: string;
  onShowStatistics: () => void;
}

/** What the task asks for, the editors of the answer, and what the last check said. */
export function QuizTaskPanel({ task, statusLabel, onShowStatistics }: QuizTaskPanelProps) {
  const { description, difficulty, hasSolved, taskNumber } = task;
  const isSubstitution = task.taskType === "SUB";
  // The answer is read from the store by task number and not kept in local state. The same object
  // feeds the pattern editor, the character count and the check result.
  const answer = useAppSelector((state) => selectQuizTaskSolution(state, taskNumber));
  // Tasks are always parsed as this flavor, the same one under which QuizAnswerView displays a
  // stored answer.
  const data: RegexData = { ...answer, flavor: "pcre2" };
  // The pattern editor reports through setResult. Each new result also goes to the replacement
  // parser below and decides anew whether the answer is runnable.
  const [result, setResult] = useRegexParseSummary(data);
  const replacement = useReplacementInputParser(result);
  // An empty or faulty pattern cannot run. For a substitution the comparison with false is
  // deliberate: while there is no replacement result yet, the optional chain gives undefined, and
  // the answer stays blocked until the replacement has parsed without an error.
  const isRunnable =
    result.regex !== "" &&
    !result.patternError &&
    (!isSubstitution || replacement.result?.patternError === false);
  useKeyboardAtStart();
  // The hook is told about isRunnable because submit is also called on Enter in both editors,
  // where the disabled state of the button has no effect.
  const { check, submit } = useQuizSubmit(taskNumber, isRunnable);
  // A replacement error is shown only once the pattern itself has none. The status region stays
  // mounted around the check result, so that screen readers announce what appears in it. The
  // earlier answer is listed only while the task is unsolved, where QuizAnswerView adds its
  // warning, or renders nothing if no answer is stored.
  return (
    <>
      <section aria-labelledby="quiz-task-description">
        <PanelHeading id="quiz-task-description" text={t("Task description")}>
          <MetaList>
            <MetaListItem>{t(difficultyLabels[difficulty])}</MetaListItem>
            <MetaListItem color={hasSolved ? "positive" : undefined}>{statusLabel}</MetaListItem>
            <MetaListItem>{isSubstitution ? t("Substitution") : t("Matching")}</MetaListItem>
          </MetaList>
        </PanelHeading>
        <div className={styles.description}>
          <LazyMarkdownContainer>{description}</LazyMarkdownContainer>
        </div>
      </section>
      <section className={styles.part} aria-labelledby="quiz-task-regex">
        <PanelHeading id="quiz-task-regex" text={t("Regular expression")} />
        <ActiveRegexInput
          className={styles.input}
          data={data}
          onParse={setResult}
          onEnterClick={submit}
        />
      </section>
      {isSubstitution && (
        <section aria-labelledby="quiz-task-substitution">
          <PanelHeading id="quiz-task-substitution" text={t("Substitution")}>
            {!result.patternError && replacement.result?.patternError && (
              <MetaList error wrap={false}>
                <ReplacementErrorBadge tokens={replacement.result.tokens} />
              </MetaList>
            )}
          </PanelHeading>
          <SubstitutionInput
            className={styles.input}
            ariaLabel={t("Substitution")}
            defaultValue={answer.substitution}
            parserOptions={replacement.parserOptions}
            onEnterClick={submit}
            onChange={replacement.onChange}
          />
        </section>
      )}
      <div className={styles.check}>
        <Button
          color="primary"
          icon={Check}
          text={t("Check answer")}
          loading={check.isLoading}
          disabled={!isRunnable}
          onClick={submit}
        />
        <span>
          {answer.regex
            ? t("Answer: {1} characters", getQuizScore(answer))
            : t("Shorter answers rank higher")}
        </span>
      </div>
      <div role="status">
        <QuizCheckResult
          check={check}
          answer={answer}
          task={task}
          onRetry={submit}
          onShowStatistics={onShowStatistics}
        />
      </div>
      {!hasSolved && (
        <div className={styles.previous}>
          <QuizAnswerView task={task} />
        </div>
      )}
    </>
  );
}
