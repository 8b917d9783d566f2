/**
 * Lets a file be read in a worker of its own. The worker ends with the work, and also when the work
 * is aborted or when something in it fails that nobody catches.
 */
export async function runInWorker<Result>(
  worker: Worker,
  signal: AbortSignal,
  work: (worker: Worker) => Promise<Result>,
): Promise<Result> {
  const ended = new AbortController();
  const interruption = new Promise<never>((_, reject) => {
    signal.addEventListener("abort", () => reject(signal.reason), { signal: ended.signal });
    worker.addEventListener("error", (event) => {
      event.preventDefault();
      reject(new Error(event.message || "The worker could not be loaded."));
    });
  });
  try {
    signal.throwIfAborted();
    return await Promise.race([interruption, work(worker)]);
  } finally {
    ended.abort();
    worker.terminate();
  }
}
