/**
 * Gives what `find` finds, as soon as that is not null: it is asked at once, and again after changes.
 * Rejects when the signal is aborted before; without one, `find` must find something in the end.
 */
export async function whenFound<Found>(
  find: () => Found | null,
  subscribe: (listener: () => void) => () => void,
  signal?: AbortSignal,
): Promise<Found> {
  let wake = () => {};
  const wakeUp = () => wake();
  const unsubscribe = subscribe(wakeUp);
  signal?.addEventListener("abort", wakeUp);
  try {
    for (;;) {
      signal?.throwIfAborted();
      const found = find();
      if (found !== null) return found;
      await new Promise<void>((resolve) => {
        wake = resolve;
      });
    }
  } finally {
    unsubscribe();
    signal?.removeEventListener("abort", wakeUp);
  }
}
