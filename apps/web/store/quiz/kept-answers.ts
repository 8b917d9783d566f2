import type { QuizSolution } from "@sievelab/schemas";
import { isRecord } from "@sievelab/shared";
import { getUpstreamOrigin, localStore } from "../../page/index.ts";
import type { AppStore } from "../root-state.ts";
import { watchState } from "../watch-state.ts";
import { selectQuizTaskSolution } from "./quiz-answers.ts";
import { quizLatestEntryModified } from "./quiz-slice.ts";

/*
 * What was typed in the quiz and never checked is known to no server, and belongs to no saved workspace:
 * the local storage keeps it for the account, by the number of the task.
 */

/** Two servers may number their accounts alike. */
const getStorageKey = ({ getState }: Pick<AppStore, "getState">) =>
  `sievelab-quiz-answers ${getUpstreamOrigin()} ${getState().user.userId}`;

function isAnswer(value: unknown): value is QuizSolution {
  const { regex, flags, delimiter, substitution } = isRecord(value) ? value : {};
  return [regex, flags, delimiter, substitution].every((text) => typeof text === "string");
}

function readKeptAnswers(store: Pick<AppStore, "getState">): [taskNumber: string, QuizSolution][] {
  const stored = localStore.get(getStorageKey(store));
  const entries = isRecord(stored) ? Object.entries(stored) : [];
  return entries.filter((entry): entry is [string, QuizSolution] => isAnswer(entry[1]));
}

/** Keeps an answer to a task; without one, the server has it by now. */
export function keepQuizAnswer(
  store: Pick<AppStore, "getState">,
  taskNumber: number,
  answer?: QuizSolution,
): void {
  const answers = Object.fromEntries(readKeptAnswers(store));
  localStore.save(getStorageKey(store), { ...answers, [taskNumber]: answer });
}

/** Keeps each answer when it changes, until the result is called. */
export function keepQuizAnswers(store: AppStore): () => void {
  let previous = store.getState().quiz.currentTaskData;
  return watchState(
    store,
    ({ quiz }) => quiz.currentTaskData,
    (present) => {
      for (const taskNumber of Object.keys(present).map(Number)) {
        if (present[taskNumber] === previous[taskNumber]) continue;
        keepQuizAnswer(store, taskNumber, selectQuizTaskSolution(store.getState(), taskNumber));
      }
      previous = present;
    },
  );
}

/** Brings the kept answers back where the page has none of its own. */
export function restoreQuizAnswers(store: AppStore): void {
  for (const [key, answer] of readKeptAnswers(store)) {
    const taskNumber = Number(key);
    if (store.getState().quiz.currentTaskData[taskNumber]) continue;
    store.dispatch(quizLatestEntryModified({ taskNumber, ...answer }));
  }
}

/** Nothing is left of an account that is deleted. */
export function forgetQuizAnswers(store: Pick<AppStore, "getState">): void {
  localStore.delete(getStorageKey(store));
}
