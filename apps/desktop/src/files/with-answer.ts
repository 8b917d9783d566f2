import { dirname } from "node:path";
import { t } from "@sievelab/translations";

/** How long a disk may take to answer, in milliseconds. */
const ANSWER_LIMIT = 20_000;
/** Slower than this no disk is taken for a working one. */
const BYTES_PER_MILLISECOND = 100;

/** Folders with a step that has never ended. Each holds one of the few threads that write drafts, too. */
const silentFolders = new Set<string>();

/**
 * Runs a step that reads or writes a file, and fails when its disk does not answer, as a network folder
 * without its network. The step itself cannot be ended: when it goes on after all, `signal` tells it that
 * nobody waits any more.
 */
export function withAnswer<Result>(
  path: string,
  step: (signal: AbortSignal) => Promise<Result>,
  bytes = 0,
): Promise<Result> {
  const folder = dirname(path);
  const explain = () =>
    new Error(t("The disk does not answer. Check that it is connected, then try again."));
  if (silentFolders.has(folder)) return Promise.reject(explain());
  const limit = new AbortController();
  return new Promise((resolve, reject) => {
    const timer = setTimeout(
      () => {
        silentFolders.add(folder);
        limit.abort();
        reject(explain());
      },
      ANSWER_LIMIT + bytes / BYTES_PER_MILLISECOND,
    );
    const end = () => {
      clearTimeout(timer);
      silentFolders.delete(folder);
    };
    step(limit.signal).finally(end).then(resolve, reject);
  });
}
