import type { QuizSolution, QuizVerdict } from "@sievelab/schemas";
import { type Asker, findProgram, ThreadPool } from "../threads/thread-pool.ts";

const pool = new ThreadPool<{ taskNumber: number; answer: QuizSolution }, QuizVerdict>(
  findProgram(new URL("judge-thread.ts", import.meta.url)),
  { timeLimit: 2500, memoryLimit: 256 },
);

/** Judges an answer by the real engine, in a thread that a pattern cannot hold up for long. */
export async function judge(
  taskNumber: number,
  answer: QuizSolution,
  asker: Asker,
): Promise<QuizVerdict> {
  const verdict = await pool.ask({ taskNumber, answer }, asker);
  return typeof verdict === "string" ? { status: "limited", limit: verdict } : verdict;
}
