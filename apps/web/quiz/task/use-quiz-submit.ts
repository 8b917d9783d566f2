/*
 * Sends the stored answer of a task to be checked, keeps it if it is still the present one when
 * the verdict arrives, and reports the outcome as an event.
 */
import { useCallback } from "react";
import { trackEvent } from "../../page/index.ts";
import {
  getFlushedState,
  keepQuizAnswer,
  quizApi,
  selectQuizTaskSolution,
  shallowEqual,
  useAppStore,
} from "../../store/index.ts";

/** The last check of an answer, and the way to have the present answer checked. */
export function useQuizSubmit(taskNumber: number, isRunnable: boolean) {
  const store = useAppStore();
  const [submitSolution, check] = quizApi.useSubmitQuizSolutionMutation();
  const canSubmit = isRunnable && !check.isLoading;
  const submit = useCallback(async () => {
    if (!canSubmit) return;
    const body = selectQuizTaskSolution(getFlushedState(store), taskNumber);
    const { data: verdict } = await submitSolution({ taskNumber, body });
    // Read again because the answer may have been edited during the request; a verdict on the old
    // text must not cause the new one to be kept.
    const present = selectQuizTaskSolution(getFlushedState(store), taskNumber);
    if (verdict && shallowEqual(present, body)) keepQuizAnswer(store, taskNumber);
    // Without a verdict this is "fail" too, but the event then says "error".
    const judgement = verdict?.status === "passed" ? "pass" : "fail";
    trackEvent("quiz.answered", { task: taskNumber, outcome: verdict ? judgement : "error" });
  }, [canSubmit, store, submitSolution, taskNumber]);
  return { check, submit };
}

export type QuizCheck = ReturnType<typeof useQuizSubmit>["check"];
