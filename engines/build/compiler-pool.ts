import { availableParallelism } from "node:os";
import { basename, dirname } from "node:path/posix";
import { Worker } from "node:worker_threads";

/** A call of the compiler or linker on files in memory. */
export interface CompilerJob {
  command: "clang" | "clang++";
  args: string[];
  files: Record<string, string | Uint8Array>;
  /** The file whose content is the result. */
  output: string;
}

/** Runs the compiler in worker threads, one job in each at a time. */
export interface CompilerPool {
  run(job: CompilerJob): Promise<Uint8Array<ArrayBuffer>>;
  close(): Promise<void>;
}

type Reply = { content: Uint8Array<ArrayBuffer> } | { error: string };
type Folder = { [name: string]: Folder | string | Uint8Array };

/** Each thread takes seconds and much memory to load the compiler: more than four gain nothing. */
const MOST_THREADS = 4;

/** Threads start when jobs wait for them. */
export function createCompilerPool(): CompilerPool {
  const size = Math.min(MOST_THREADS, availableParallelism());
  const threads: Worker[] = [];
  const idle: Worker[] = [];
  const waiting: ((thread: Worker) => void)[] = [];

  function takeThread(): Promise<Worker> | Worker {
    const free = idle.pop();
    if (free) return free;
    if (threads.length === size) return new Promise((resolve) => waiting.push(resolve));
    const thread = new Worker(new URL("./compiler-worker.mjs", import.meta.url));
    threads.push(thread);
    return thread;
  }

  function giveBack(thread: Worker): void {
    const next = waiting.shift();
    if (next) next(thread);
    else idle.push(thread);
  }

  return {
    async run({ files, ...job }) {
      const thread = await takeThread();
      const reply = await new Promise<Reply>((resolve, reject) => {
        thread.once("error", reject);
        thread.once("message", (message: Reply) => {
          thread.off("error", reject);
          resolve(message);
        });
        thread.postMessage({ ...job, files: toFolders(files) });
      });
      giveBack(thread);
      if ("error" in reply) throw new Error(`${job.command} ${job.args.join(" ")}\n${reply.error}`);
      return reply.content;
    },
    async close() {
      await Promise.all(threads.map((thread) => thread.terminate()));
    },
  };
}

/** The compiler takes nested folders where the rest of the build has paths. */
function toFolders(files: CompilerJob["files"]): Folder {
  const root: Folder = {};
  const folders = new Map([[".", root]]);
  function folderAt(path: string): Folder {
    const known = folders.get(path);
    if (known) return known;
    const folder: Folder = {};
    folders.set(path, folder);
    folderAt(dirname(path))[basename(path)] = folder;
    return folder;
  }
  for (const [path, content] of Object.entries(files)) {
    folderAt(dirname(path))[basename(path)] = content;
  }
  return root;
}
