import type { QuizTask } from "@sievelab/schemas";
import { useParams } from "react-router";
import { quizApi } from "../store/index.ts";

/** The tasks with the user's progress. */
export const useQuizTasks = quizApi.useGetQuizTasksQuery;

/** The task that the address names. */
export function useRouteQuizTask(): QuizTask | null {
  const taskNumber = Number(useParams().taskId);
  return useQuizTasks().data?.find((task) => task.taskNumber === taskNumber) ?? null;
}
