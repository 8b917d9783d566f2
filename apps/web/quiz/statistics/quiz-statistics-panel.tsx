/*
 * Decides what the statistics panel shows: the comparison for a solved task, or a hint to solve it
 * first.
 */
import type { QuizTask } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { ChartColumn } from "lucide-react";
import { EmptyState, QueryState, Spinner } from "../../ui/index.ts";
import { NextTaskLink } from "../task/next-task-link.tsx";
import { useQuizTasks } from "../use-quiz-tasks.ts";
import { QuizSolutionStatistics } from "./quiz-solution-statistics.tsx";

/** Compares the user's answer with everybody's, once there is one. */
export function QuizStatisticsPanel({ task }: { task: QuizTask }) {
  const tasks = useQuizTasks();
  // Waits for refetches as well, so that hasSolved is not judged while newer tasks are on their
  // way. The statistics below are unmounted meanwhile and mount again afterwards.
  if (tasks.isFetching) return <Spinner />;
  return (
    <QueryState
      query={tasks}
      problem={t("Unable to load your quiz progress.")}
      actions={<NextTaskLink taskNumber={task.taskNumber} color="secondary" />}
    >
      {task.hasSolved ? (
        <QuizSolutionStatistics task={task} />
      ) : (
        <EmptyState icon={ChartColumn}>
          {t("Solve this task to see how your solution compares.")}
        </EmptyState>
      )}
    </QueryState>
  );
}
