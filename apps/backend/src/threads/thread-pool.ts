import { availableParallelism } from "node:os";
import { basename } from "node:path";
import { Worker } from "node:worker_threads";

/** How a thread ended before it answered. */
export type ThreadLimit = "time" | "memory";

interface PoolLimits {
  /** How long one answer may take, in milliseconds; waiting for a thread does not count. */
  timeLimit: number;
  /** Of each thread, in MiB. */
  memoryLimit: number;
  /** How many threads there may be. */
  size?: number;
}

/** The rest of the processors is left to the server itself and to its database. */
const USUAL_SIZE = Math.max(2, Math.floor(availableParallelism() / 2));

/** Whom a question comes from. */
export interface Asker {
  /** Those who ask at the same time take turns, however much one of them asks. */
  name: string;
  /** Nobody waits for the answer any more. */
  signal?: AbortSignal;
}

/** How many questions of one asker may wait. */
const LONGEST_LINE = 100;

/** An asker has too many questions waiting. */
export class PoolBusyError extends Error {}

interface Question<Answer> {
  content: unknown;
  signal: AbortSignal | undefined;
  resolve: (answer: Answer | ThreadLimit) => void;
  reject: (reason: unknown) => void;
}

interface Thread<Answer> {
  worker: Worker;
  /** What it is working on. */
  question: Question<Answer> | null;
  timer?: NodeJS.Timeout;
}

/**
 * Has a program answer questions in a few threads that stay ready for the next one. Whatever a question
 * does to its thread, the server goes on, and another thread takes its place. The program calls
 * `answerQuestions`.
 */
export class ThreadPool<Content, Answer> {
  readonly #program: URL;
  readonly #limits: Required<PoolLimits>;
  /** The questions that wait, by who asks; whoever was served last stands at the end. */
  readonly #lines = new Map<string, Question<Answer>[]>();
  readonly #threads = new Set<Thread<Answer>>();
  #idle: Thread<Answer>[] = [];

  constructor(program: URL, limits: PoolLimits) {
    this.#program = program;
    this.#limits = { size: USUAL_SIZE, ...limits };
  }

  ask(content: Content, { name, signal }: Asker): Promise<Answer | ThreadLimit> {
    return new Promise((resolve, reject) => {
      const line = this.#lines.get(name) ?? [];
      if (line.length >= LONGEST_LINE) throw new PoolBusyError();
      this.#lines.set(name, [...line, { content, signal, resolve, reject }]);
      const thread = this.#idle.pop();
      if (thread) this.#serve(thread);
      else if (this.#threads.size < this.#limits.size) this.#startThread();
    });
  }

  #startThread(): void {
    const { memoryLimit: maxOldGenerationSizeMb } = this.#limits;
    const worker = startWorker(this.#program, { resourceLimits: { maxOldGenerationSizeMb } });
    const thread: Thread<Answer> = { worker, question: null };
    this.#threads.add(thread);
    // A thread that waits for questions must not keep the process.
    worker.unref();
    // The first message only says that the thread is ready. An answer can still come while it is ended.
    worker.on("message", (answer: Answer) => {
      if (!this.#threads.has(thread)) return;
      clearTimeout(thread.timer);
      thread.question?.resolve(answer);
      this.#serve(thread);
    });
    worker.on("error", (error: NodeJS.ErrnoException) => {
      const isFull = error.code === "ERR_WORKER_OUT_OF_MEMORY";
      this.#replace(thread, ({ resolve, reject }) => (isFull ? resolve("memory") : reject(error)));
    });
    worker.on("exit", () => {
      this.#replace(thread, ({ reject }) => reject(new Error("The thread ended by itself.")));
    });
  }

  /** Gives a thread that is ready its next question. */
  #serve(thread: Thread<Answer>): void {
    thread.question = this.#takeNext();
    if (!thread.question) {
      this.#idle.push(thread);
      return;
    }
    thread.worker.postMessage(thread.question.content);
    thread.timer = setTimeout(() => {
      this.#replace(thread, ({ resolve }) => resolve("time"));
      void thread.worker.terminate();
    }, this.#limits.timeLimit);
  }

  /** Puts another thread in the place of one that is lost, and settles what it was asked. */
  #replace(thread: Thread<Answer>, settle: (question: Question<Answer>) => void): void {
    if (!this.#threads.delete(thread)) return;
    clearTimeout(thread.timer);
    this.#idle = this.#idle.filter((other) => other !== thread);
    // One that could not even start must not be followed by others without end.
    const question = thread.question ?? this.#takeNext();
    if (question) settle(question);
    if (this.#lines.size > 0) this.#startThread();
  }

  #takeNext(): Question<Answer> | null {
    for (const [name, [next, ...others]] of this.#lines) {
      this.#lines.delete(name);
      if (others.length > 0) this.#lines.set(name, others);
      if (!next?.signal?.aborted) return next ?? null;
      next.resolve("time");
    }
    return null;
  }
}

/** Finds the program of a thread by its source: a built server has them all beside itself. */
export function findProgram(source: URL): URL {
  return import.meta.url.endsWith(".ts")
    ? source
    : new URL(basename(source.pathname).replace(/ts$/, "js"), import.meta.url);
}

function startWorker(
  program: URL,
  options: ConstructorParameters<typeof Worker>[1] & object,
): Worker {
  if (!program.pathname.endsWith(".ts")) return new Worker(program, options);
  // Only tests run from the sources, which Node cannot read by itself.
  const source = JSON.stringify(program.href);
  const start = `import("tsx/esm/api").then(({ register }) => { register(); return import(${source}); })`;
  return new Worker(start, { ...options, eval: true });
}
