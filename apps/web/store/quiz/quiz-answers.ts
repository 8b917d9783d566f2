import type { QuizSolution, QuizTask } from "@sievelab/schemas";
import { quizApi } from "../backend/quiz-endpoints.ts";
import { createSelector } from "../create-selector.ts";
import type { AppStore, RootState } from "../root-state.ts";
import type { QuizTaskEntry } from "./quiz-slice.ts";

const selectTaskList = quizApi.endpoints.getQuizTasks.select();

/** The task with this number, as far as the list has been fetched. */
export function selectQuizTask(state: RootState, taskNumber: number): QuizTask | null {
  return selectTaskList(state).data?.find((task) => task.taskNumber === taskNumber) ?? null;
}

function mergeAnswer(task: QuizTask | null, entry: QuizTaskEntry | undefined): QuizSolution {
  const { regex, flags, delimiter, substitution } = { ...task?.latest, ...entry };
  return {
    regex: regex ?? "",
    flags: flags ?? "",
    delimiter: delimiter ?? "/",
    substitution: (task?.taskType === "SUB" && substitution) || "",
  };
}

/** The answer as the user sees it: the last one sent, with everything changed since. */
export const selectQuizTaskSolution = createSelector(
  [selectQuizTask, ({ quiz }: RootState, taskNumber: number) => quiz.currentTaskData[taskNumber]],
  mergeAnswer,
);

/** Has the list of tasks fetched, if it was not yet; null when it can't be had, as for who is signed out. */
export async function loadQuizTasks({ dispatch, getState }: AppStore): Promise<QuizTask[] | null> {
  if (!getState().user.signedIn) return null;
  const request = quizApi.endpoints.getQuizTasks.initiate(undefined, { subscribe: false });
  return (await dispatch(request)).data ?? null;
}
