import type { QuizSolution, QuizVerdict } from "@sievelab/schemas";
import { runInThread } from "../threads/run-in-thread.ts";

/** Judges an answer by the real engine, in a thread of its own that a pattern cannot hold up for long. */
export async function judge(taskNumber: number, answer: QuizSolution): Promise<QuizVerdict> {
  const extension = import.meta.url.endsWith(".ts") ? "ts" : "js";
  const verdict = await runInThread<QuizVerdict>(
    new URL(`./judge-thread.${extension}`, import.meta.url),
    { taskNumber, answer },
    { timeLimit: 2500, memoryLimit: 256 },
  );
  return typeof verdict === "string" ? { status: "limited", limit: verdict } : verdict;
}
