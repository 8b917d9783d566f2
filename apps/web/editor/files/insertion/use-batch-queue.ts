import { useEffect, useMemo, useRef } from "react";

/** Must not reject. */
type Batch = (signal: AbortSignal) => Promise<void>;

/** Runs batches of work one after the other, as long as the component is there. */
export function useBatchQueue() {
  const last = useRef(Promise.resolve());
  const current = useRef<AbortController>(null);
  const isGone = useRef(false);

  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
      current.current?.abort();
    };
  }, []);

  return useMemo(
    () => ({
      /** Resolves when the batch has ended. */
      add(run: Batch): Promise<void> {
        last.current = last.current.then(async () => {
          if (isGone.current) return;
          current.current = new AbortController();
          await run(current.current.signal);
          current.current = null;
        });
        return last.current;
      },
      /** Ends the batch that is running; those behind it follow. */
      abort: () => current.current?.abort(),
    }),
    [],
  );
}
