/*
 * Gives the tests a thread that does what a question names: tell its id, spin without end, fill
 * its memory or throw.
 */
import { threadId } from "node:worker_threads";
import { answerQuestions } from "./answer-questions.ts";

const work: Record<string, () => unknown> = {
  thread: () => threadId,
  time: () => {
    for (;;);
  },
  memory: () => {
    const lists: number[][] = [];
    // Keeping every list reachable stops the garbage collector from freeing them.
    for (;;) lists.push(Array.from({ length: 100_000 }, (_, index) => index));
  },
  fault: () => {
    throw new Error("broken");
  },
};
answerQuestions((name: string) => work[name]?.());
