import { parentPort } from "node:worker_threads";

/** Answers the questions of a `ThreadPool`, whose thread this program is. */
export function answerQuestions<Question, Answer>(answer: (question: Question) => Answer): void {
  parentPort?.on("message", (question: Question) => parentPort?.postMessage(answer(question)));
  parentPort?.postMessage("ready");
}
