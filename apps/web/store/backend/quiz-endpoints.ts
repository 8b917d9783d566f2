/*
 * Loads the quiz and sends solutions to be judged. A verdict marks the cached answers that it may
 * have changed, so those in use are fetched again.
 */
import type { QuizScoreEntry, QuizSolution, QuizTask, QuizVerdict } from "@sievelab/schemas";
import { api } from "./api.ts";

/** The quiz, whose answers the backend judges. */
export const quizApi = api.injectEndpoints({
  endpoints: (build) => ({
    getQuizTasks: build.query<QuizTask[], void>({
      query: () => "/api/quiz/tasks",
      providesTags: ["QuizTasks"],
    }),

    getQuizStatistics: build.query<QuizScoreEntry[], { taskNumber: number }>({
      query: ({ taskNumber }) => `/api/quiz/statistics/${taskNumber}`,
      providesTags: (_, __, { taskNumber: id }) => [{ type: "QuizStatistics", id }],
    }),

    submitQuizSolution: build.mutation<QuizVerdict, { taskNumber: number; body: QuizSolution }>({
      query: ({ taskNumber, body }) => ({
        url: `/api/quiz/verify/${taskNumber}`,
        method: "POST",
        body,
      }),
      // A failed request has no verdict and refetches nothing. Any verdict renews the tasks, and
      // only "passed" also the statistics of that one task.
      invalidatesTags: (verdict, _, { taskNumber: id }) => {
        if (!verdict) return [];
        const hasPassed = verdict.status === "passed";
        return hasPassed ? ["QuizTasks", { type: "QuizStatistics", id }] : ["QuizTasks"];
      },
    }),
  }),
});
