/*
 * Loads the engine once as the thread starts, then judges each answer that it is asked about.
 */
import { openEngine } from "@sievelab/engines/pcre2";
import type { QuizSolution } from "@sievelab/schemas";
import { answerQuestions } from "../threads/answer-questions.ts";
import { judgeAnswer } from "./judge-answer.ts";
import { quizTasks } from "./tasks/index.ts";

// A built server has the engine beside itself.
const isBuilt = !import.meta.url.endsWith(".ts");
const engine = await openEngine(isBuilt ? new URL("./pcre2lib.wasm", import.meta.url) : undefined);

answerQuestions(({ taskNumber, answer }: { taskNumber: number; answer: QuizSolution }) => {
  // Tasks are numbered from 1, so task 1 is at index 0; a number outside the list finds nothing
  // and throws.
  const task = quizTasks[taskNumber - 1];
  if (!task) throw new Error(`There is no task ${taskNumber}.`);
  return judgeAnswer(engine, task, answer);
});
