/*
 * Shows the stored best answer to a task, with a button that copies it as a delimited literal, and
 * adds a warning when the task does not count as solved.
 */
import type { QuizTask } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { RegexDisplay } from "../../regex-display/index.ts";
import { Callout, CopyButton } from "../../ui/index.ts";
import styles from "./quiz-answer-view.module.css";

/** The user's shortest answer to a task, if one ever passed. */
export function QuizAnswerView({ task }: { task: QuizTask }) {
  const { regex, flags, delimiter, substitution } = task.best;
  // Tests for null and not for emptiness, so an answer with no flags or an empty substitution is
  // still shown.
  if (regex === null || flags === null || delimiter === null || substitution === null) return null;
  const isSubstitution = task.taskType === "SUB";
  const title = task.hasSolved ? t("Your shortest answer") : t("Previous answer");
  // Joining puts the delimiter between the parts. With "/", regex a, substitution b and flags g
  // the result is s/a/b/g; a matching task gives /a/g, where the empty first part produces the
  // leading delimiter.
  const literal = isSubstitution
    ? ["s", regex, substitution, flags].join(delimiter)
    : ["", regex, flags].join(delimiter);
  return (
    <section aria-label={title} className={styles.answer}>
      <h2>{title}</h2>
      {!task.hasSolved && (
        <Callout tone="warning">
          {t(
            "Your previous answer no longer passes the tests. Solve the task again to restore your progress.",
          )}
        </Callout>
      )}
      <div className={styles.literal}>
        <RegexDisplay
          {...{ regex, flags, delimiter }}
          flavor="pcre2"
          substitution={isSubstitution ? substitution : undefined}
        />
        <CopyButton padding="none" copyText={literal} tooltip={t("Copy answer")} />
      </div>
    </section>
  );
}
