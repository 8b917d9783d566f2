/** Must not reject. */
type Batch = (signal: AbortSignal) => Promise<void>;

let last = Promise.resolve();
let current: AbortController | null = null;

/** Runs batches of work one after the other, wherever in the page the user goes meanwhile. */
export const batchQueue = {
  /** Resolves when the batch has ended. */
  add(run: Batch): Promise<void> {
    last = last.then(async () => {
      current = new AbortController();
      await run(current.signal);
      current = null;
    });
    return last;
  },
  /** Ends the batch that is running; those behind it follow. */
  abort: () => current?.abort(),
};
