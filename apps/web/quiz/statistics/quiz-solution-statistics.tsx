/*
 * Fetches the statistics of one task and sets the user's best answer against them, in figures and
 * in a chart. getQuizScore measures that answer, summarizeQuizStatistics ranks the fetched entries
 * around it, and the one summary then feeds the rank, the record comparison and the chart. The
 * user's own length does not depend on the query, so it is still shown after a failed request.
 */
import type { QuizTask } from "@sievelab/schemas";
import { getQuizScore } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { memo, useMemo } from "react";
import { useNumberFormat } from "../../page/index.ts";
import { quizApi } from "../../store/index.ts";
import { QueryState, Spinner, StatDefinition } from "../../ui/index.ts";
import { NextTaskLink } from "../task/next-task-link.tsx";
import { QuizAnswerView } from "../task/quiz-answer-view.tsx";
import { describeQuizRank } from "./describe-quiz-rank.ts";
import { QuizChart } from "./quiz-chart.tsx";
import styles from "./quiz-solution-statistics.module.css";
import { type QuizSummary, summarizeQuizStatistics } from "./quiz-summary.ts";

/**
 * A median between two lengths can end in a half, as 8.5 between 8 and 9, so one decimal is
 * enough. Whole counts are written without one.
 */
const countFormat: Intl.NumberFormatOptions = { maximumFractionDigits: 1 };

type FormatCount = (count: number) => string;

/** Compares the user's answer with the shortest of all, the record. */
function describeRecord(
  record: number,
  best: number,
  { userEntry }: QuizSummary,
  format: FormatCount,
) {
  // No entry has the user's length, so the fetched figures do not include this answer and nothing
  // is said about it.
  if (!userEntry) return null;
  if (best > record) {
    return best - record === 1
      ? t("Your answer is 1 character longer")
      : t("Your answer is {1} characters longer", format(best - record));
  }
  // The user's entry is now the record itself, so its totalUsers counts those who share the
  // record. Longer answers have returned above: 12 against a record of 10 gives "2 characters
  // longer".
  return userEntry.totalUsers === 1
    ? t("You hold the shortest answer")
    : t("Shared by {1} solvers, including you", format(userEntry.totalUsers));
}

/** Where the answer of a solved task stands among those of all solvers. */
export const QuizSolutionStatistics = memo(function QuizSolutionStatistics({
  task,
}: {
  task: QuizTask;
}) {
  const { taskNumber } = task;
  const query = quizApi.useGetQuizStatisticsQuery({ taskNumber });
  // Unlike data, currentData is undefined while another task's statistics load, so the figures of
  // the previous task are not shown under the new one.
  const { currentData, error, isFetching } = query;
  const formatCount = useNumberFormat(countFormat);
  const best = getQuizScore(task.best);
  // The empty fallback is made inside the callback, since a new array among the dependencies would
  // defeat the memo. QuizChart in turn relies on the summary staying the same object between
  // renders.
  const summary = useMemo(
    () => summarizeQuizStatistics(currentData ?? [], best),
    [currentData, best],
  );
  // Only the first load shows the spinner alone. After an error without data the component goes on
  // with an empty summary: record is undefined, which hides the comparisons, and QueryState
  // receives the query with the problem text.
  if (!currentData && !error) return <Spinner />;
  const { entries, median, mostCommonEntry, totalUsers } = summary;
  const record = entries[0]?.score;
  const inCharacters = (count: number) => t("{1} characters", formatCount(count));
  return (
    <div className={styles.statistics} aria-busy={isFetching}>
      <dl aria-label={t("Solution statistics")}>
        <StatDefinition
          label={t("Your best")}
          value={inCharacters(best)}
          detail={describeQuizRank(summary, formatCount)}
        />
        {record !== undefined && (
          <>
            <StatDefinition
              label={t("Shortest solution")}
              value={inCharacters(record)}
              detail={describeRecord(record, best, summary, formatCount)}
            />
            <StatDefinition
              label={t("Median length")}
              value={median ? inCharacters(median.score) : "—"}
              detail={
                mostCommonEntry &&
                t("Most common: {1} characters", formatCount(mostCommonEntry.score))
              }
            />
            <StatDefinition label={t("Total solvers")} value={formatCount(totalUsers)} />
          </>
        )}
      </dl>
      <QuizAnswerView task={task} />
      <QueryState
        hasContent
        query={query}
        problem={t("Unable to load statistics right now. Your solution is saved.")}
      >
        {entries.length > 0 ? (
          <QuizChart summary={summary} best={best} formatCount={formatCount} />
        ) : (
          <p>{t("No statistics are available for this task yet.")}</p>
        )}
      </QueryState>
      <NextTaskLink taskNumber={taskNumber} color="secondary" />
    </div>
  );
});
