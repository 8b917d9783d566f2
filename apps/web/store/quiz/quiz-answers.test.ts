/*
 * Runs quiz answers through the real root reducer, from an edit to what the selectors show.
 * `openQuiz` gives each test its own store, signed in as account 7, with two tasks already in the
 * query cache. An answer is the fetched `latest` with the entries of the quiz slice laid over it,
 * so the tests change the entries and read the merged result. Signing out empties those entries,
 * and a stubbed storage carries them from one store to the next.
 */
import { configureStore } from "@reduxjs/toolkit";
import type { QuizTask } from "@sievelab/schemas";
import { expect, test, vi } from "vitest";
import { selectRegexSource, selectRegexSourceData } from "../active-regex/regex-source.ts";
import { createPendingEdit } from "../active-regex/regex-source-edit.ts";
import { api } from "../backend/api.ts";
import { quizApi } from "../backend/quiz-endpoints.ts";
import { appReducer } from "../root-state.ts";
import { SIGNED_OUT_USER, sessionUpdated } from "../user-slice.ts";
import { keepQuizAnswer, keepQuizAnswers, restoreQuizAnswers } from "./kept-answers.ts";
import { selectQuizTaskSolution } from "./quiz-answers.ts";
import { quizLatestEntryModified } from "./quiz-slice.ts";

const noAnswer = { regex: null, flags: null, delimiter: null, substitution: null };

/**
 * Every field of `latest` differs from the defaults of the merge, so a field that an edit leaves
 * out can be told from one that was lost.
 */
const task: QuizTask = {
  ...{ taskNumber: 1, index: 1, title: "", description: "", difficulty: "easy", taskType: "SUB" },
  ...{ hasSolved: false, isBestScore: false, best: noAnswer },
  latest: { regex: "a", flags: "g", delimiter: "#", substitution: "b" },
};

const signIn = (userId: number | null) =>
  sessionUpdated({
    user: { ...SIGNED_OUT_USER, userId, signedIn: userId !== null },
    allowAnonymousAssistantUsage: false,
  });

async function openQuiz() {
  const store = configureStore({
    reducer: appReducer,
    middleware: (getDefault) => getDefault().concat(api.middleware),
  });
  store.dispatch(signIn(7));
  const tasks = [task, { ...task, taskNumber: 2, taskType: "MATCH", latest: noAnswer }];
  // Fills the cache entry for the argument `undefined`, the same one that `selectQuizTask` reads,
  // without a request.
  await store.dispatch(quizApi.util.upsertQueryData("getQuizTasks", undefined, tasks));
  return store;
}

test("an answer is the last one sent with what was changed since", async () => {
  const store = await openQuiz();
  const source = selectRegexSource(store.getState(), "quiz", 1)!;
  const pending = createPendingEdit(store, source);
  pending.add({ regex: "a+" });
  pending.write();
  const answer = { regex: "a+", flags: "g", delimiter: "#", substitution: "b" };
  expect(selectQuizTaskSolution(store.getState(), 1)).toEqual(answer);
  expect(selectRegexSourceData(store.getState(), source)).toMatchObject({
    regex: "a+",
    flavor: "pcre2",
  });

  // A task that asks for matches never has a replacement, whatever was pasted.
  const other = createPendingEdit(store, selectRegexSource(store.getState(), "quiz", 2));
  other.add({ regex: "x", substitution: "y" });
  other.write();
  // The nulls of `noAnswer` turn into these defaults. Task 99 is neither in the list nor edited,
  // and ends up with the same ones.
  const plain = { flags: "", delimiter: "/", substitution: "" };
  expect(selectQuizTaskSolution(store.getState(), 2)).toEqual({ regex: "x", ...plain });
  expect(selectQuizTaskSolution(store.getState(), 99)).toEqual({ regex: "", ...plain });
});

test("nobody sees the answers of who was signed in before", async () => {
  const store = await openQuiz();
  const source = selectRegexSource(store.getState(), "quiz", 1)!;
  const pending = createPendingEdit(store, source);
  pending.add({ regex: "mine" });
  pending.write();
  store.dispatch(signIn(null));
  expect(selectRegexSource(store.getState(), "quiz", 1)).toBeNull();
  store.dispatch(signIn(8));
  // `source` dates from account 7, so it yields nothing for account 8, although both have a task
  // 1.
  expect(selectRegexSourceData(store.getState(), source)).toBeNull();
  // The signed-out session reset the slice but left the task list cached, so the fetched `a` shows
  // again in place of `mine`.
  expect(selectQuizTaskSolution(store.getState(), 1).regex).toBe("a");
});

test("what was never checked is there again on the next page, for the same account alone", async () => {
  // Shared by all stores of this test, as browser storage is by successive pages.
  const values = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => values.set(key, value),
  });
  vi.stubGlobal("window", { desktopRuntime: { bootstrap: { upstream: "https://example.org" } } });
  const first = await openQuiz();
  keepQuizAnswers(first);
  first.dispatch(quizLatestEntryModified({ taskNumber: 1, regex: "typed" }));
  first.dispatch(quizLatestEntryModified({ taskNumber: 2, regex: "checked" }));
  // Task 2 gets this call after its edit and must be missing on the next page; task 1 gets none
  // and must come back.
  keepQuizAnswer(first, 2);
  // Signing out empties the page, and takes nothing away from who signs in again.
  first.dispatch(signIn(null));

  const readNext = async (userId: number) => {
    const next = await openQuiz();
    next.dispatch(signIn(userId));
    restoreQuizAnswers(next);
    return next.getState().quiz.currentTaskData;
  };
  // Only `regex` was typed, yet the whole merged answer is kept, its other fields taken from the
  // task's `latest`.
  const answer = { regex: "typed", flags: "g", delimiter: "#", substitution: "b" };
  expect(await readNext(7)).toEqual({ 1: answer });
  expect(await readNext(8)).toEqual({});
  vi.unstubAllGlobals();
});
