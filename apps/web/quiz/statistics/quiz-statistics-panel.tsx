import type { QuizTask } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { ChartColumn } from "lucide-react";
import { EmptyState, RetryButton, Spinner } from "../../ui/index.ts";
import { NextTaskLink } from "../task/next-task-link.tsx";
import { useQuizTasks } from "../use-quiz-tasks.ts";
import { QuizSolutionStatistics } from "./quiz-solution-statistics.tsx";

/** Compares the user's answer with everybody's, once there is one. */
export function QuizStatisticsPanel({ task }: { task: QuizTask }) {
  const { error, isFetching, refetch } = useQuizTasks();
  if (isFetching) return <Spinner />;
  if (error) {
    return (
      <EmptyState
        isError
        actions={
          <>
            <RetryButton variant="ghost" onRetry={refetch} />
            <NextTaskLink taskNumber={task.taskNumber} color="secondary" />
          </>
        }
      >
        {t("Unable to load your quiz progress.")}
      </EmptyState>
    );
  }
  return task.hasSolved ? (
    <QuizSolutionStatistics task={task} />
  ) : (
    <EmptyState icon={ChartColumn}>
      {t("Solve this task to see how your solution compares.")}
    </EmptyState>
  );
}
