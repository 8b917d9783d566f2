/*
 * Introduces the quiz and offers one button that leads to where the user should go on. The text is
 * fixed, while the button depends on the fetched tasks and on the answers kept in the store. Both
 * sources are needed, since a task can be begun on this page without having been sent.
 */
import { hasRealHost } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { ISSUE_TRACKER_URL, trackEvent } from "../page/index.ts";
import { useKeyboardAtStart } from "../shortcuts/index.ts";
import { useAppSelector } from "../store/index.ts";
import { Link, LinkButton, PanelHeading, QueryState, TranslatedText } from "../ui/index.ts";
import styles from "./quiz-intro-page.module.css";
import { getQuizTaskProgress } from "./quiz-progress.ts";
import { useQuizTasks } from "./use-quiz-tasks.ts";

/**
 * Joined in this order by Intl.ListFormat, which takes the commas and the word before the last
 * name from the language of the document.
 */
const contributors = ["Ingrid Solheim", "Tomasz Wilk", "Aiko Mori"];

/** Leads to the first task that is not solved. */
function QuizStart() {
  const query = useQuizTasks();
  // Without data the list is empty, so no target is found below and nothing is drawn.
  const { data: tasks = [], error } = query;
  const entries = useAppSelector(({ quiz }) => quiz.currentTaskData);
  if (error) return <QueryState hasContent query={query} problem={t("Unable to load the quiz.")} />;
  const nextTask = tasks.find(({ hasSolved }) => !hasSolved);
  // Once all tasks are solved there is no next one, and the button leads back to the first.
  const target = nextTask ?? tasks[0];
  if (!target) return null;
  const solved = tasks.filter(({ hasSolved }) => hasSolved).length;
  // A solved task counts as begun, too, and so does one with nothing but a typed regex or
  // substitution. The entries are looked up by task number, not by place in the list.
  const isStarted = tasks.some((task) => getQuizTaskProgress(task, entries[task.taskNumber]));
  // With three tasks of which the first is solved, the button says "Continue quiz", leads to the
  // second and stands beside "1 of 3 tasks completed". With all three solved, "Review tasks"
  // replaces this label.
  const begin = isStarted ? t("Continue quiz") : t("Start quiz");
  return (
    <div className={styles.begin}>
      <LinkButton
        data-page-start
        color="primary"
        to={`/quiz/${target.taskNumber}`}
        text={nextTask ? begin : t("Review tasks")}
        onClick={() => trackEvent("quiz.started", { continuing: isStarted })}
      />
      <span>{t("{1} of {2} tasks completed", solved, tasks.length)}</span>
    </div>
  );
}

/** What the quiz is, how it works, and the way into it. */
export function Component() {
  useKeyboardAtStart();
  // The button is a component of its own, so its early returns for an error or an empty list leave
  // the rest of the page standing.
  return (
    <>
      <main className={styles.start}>
        <h1>{t("Put your regex skills to the test")}</h1>
        <p>
          {t(
            "Practice regular expressions with challenges in matching, validation, captures, and replacement. Start with the basics or take on a harder puzzle.",
          )}
        </p>
        <p>
          {t(
            "Every task is open from the start. Solve them in any order, then see how short you can make your answers.",
          )}
        </p>
        <QuizStart />
      </main>
      <section className={styles.rules} aria-labelledby="quiz-rules">
        <PanelHeading id="quiz-rules" text={t("How the quiz works")} />
        <div className={styles.texts}>
          <p>
            {t(
              "All tasks use PCRE2. Some restrict specific features; those restrictions appear with the task.",
            )}
          </p>
          <p>
            {t(
              "If your regex fails a test, the feedback shows the input that caught it and explains what went wrong.",
            )}
          </p>
          <p>
            {t(
              "Your score counts the regex, flags, two delimiters, and any replacement text. Fewer characters means a better score.",
            )}
          </p>
        </div>
        <footer>
          {hasRealHost(ISSUE_TRACKER_URL) && (
            <TranslatedText
              tag="p"
              text="Found a problem? {1} so we can investigate."
              ph1={
                <Link absolute withExternalIcon to={ISSUE_TRACKER_URL} target="_blank">
                  {t("Report an issue")}
                </Link>
              }
            />
          )}
          <p>
            {t(
              "Thanks to {1} for their contributions to the quiz.",
              new Intl.ListFormat(document.documentElement.lang).format(contributors),
            )}
          </p>
        </footer>
      </section>
    </>
  );
}
