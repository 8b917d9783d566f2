import { Worker } from "node:worker_threads";

/** How a thread ended before it answered. */
export type ThreadLimit = "time" | "memory";

interface ThreadOptions {
  /** In milliseconds, with what the thread needs to start. */
  timeLimit: number;
  /** In MiB. */
  memoryLimit: number;
}

/**
 * Has a program beside the built server, or in the folder of this file's neighbour, answer one question in a
 * thread of its own. Whatever the thread does, the server goes on, and the thread is ended.
 */
export function runInThread<Answer>(
  program: URL,
  question: unknown,
  { timeLimit, memoryLimit }: ThreadOptions,
): Promise<Answer | ThreadLimit> {
  const worker = startWorker(program, {
    workerData: question,
    resourceLimits: { maxOldGenerationSizeMb: memoryLimit },
  });
  return new Promise<Answer | ThreadLimit>((resolve, reject) => {
    const timer = setTimeout(resolve, timeLimit, "time");
    worker.once("message", resolve);
    worker.once("error", (error: NodeJS.ErrnoException) => {
      if (error.code === "ERR_WORKER_OUT_OF_MEMORY") resolve("memory");
      else reject(error);
    });
    worker.once("exit", () => {
      clearTimeout(timer);
      reject(new Error("The thread ended without an answer."));
    });
  }).finally(() => worker.terminate());
}

function startWorker(
  program: URL,
  options: ConstructorParameters<typeof Worker>[1] & object,
): Worker {
  if (!program.pathname.endsWith(".ts")) return new Worker(program, options);
  // Node cannot read TypeScript by itself.
  const source = JSON.stringify(program.href);
  const start = `import("tsx/esm/api").then(({ register }) => { register(); return import(${source}); })`;
  return new Worker(start, { ...options, eval: true });
}
