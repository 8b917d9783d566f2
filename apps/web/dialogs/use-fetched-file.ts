import { useCallback, useEffect, useState } from "react";

/** How far a request has come. */
type Fetched<Value> =
  { status: "loading" } | { status: "failed" } | { status: "ready"; value: Value };

/**
 * Fetches a file that the application has beside its pages, when the component is first shown and
 * after each `retry`. `read` must be the same function each time.
 */
export function useFetchedFile<Value>(
  path: string,
  read: (response: Response) => Promise<Value>,
): Fetched<Value> & { retry: () => void } {
  const [attempt, setAttempt] = useState(0);
  const [state, setState] = useState<Fetched<Value>>({ status: "loading" });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt is a request of its own
  useEffect(() => {
    const controller = new AbortController();
    const { signal } = controller;
    setState({ status: "loading" });
    fetchFile(path, read, signal).then(
      (value) => setState({ status: "ready", value }),
      (error) => {
        if (signal.aborted) return;
        console.warn(`Unable to fetch ${path}`, error);
        setState({ status: "failed" });
      },
    );
    return () => controller.abort();
  }, [path, read, attempt]);
  const retry = useCallback(() => setAttempt((count) => count + 1), []);
  return { ...state, retry };
}

async function fetchFile<Value>(
  path: string,
  read: (response: Response) => Promise<Value>,
  signal: AbortSignal,
): Promise<Value> {
  // An update of the application brings others under the same address.
  const response = await fetch(path, { cache: "no-store", signal });
  if (!response.ok) throw new Error(`The file is missing (${response.status}).`);
  return read(response);
}
