import { type DependencyList, useEffect, useMemo } from "react";
import { appEvents } from "../app-events.ts";
import { type Debounced, debounce } from "./debounce.ts";

/** How long something that must not be lost may wait for a pause, in milliseconds. */
const LONGEST_WAIT = 1000;

/**
 * Gives a function that runs `action` once calls have paused for `wait` milliseconds.
 *
 * A waiting call belongs to the component and the dependencies that it came from. When these go,
 * "flush" runs it, and also whenever the store is about to be read, or a second after the first of
 * calls that never pause; "cancel" drops it.
 */
export function useDebounced<Args extends unknown[]>(
  action: (...args: Args) => void,
  wait: number,
  mode: "flush" | "cancel" = "flush",
  dependencies: DependencyList = [],
): Debounced<Args> {
  const longestWait = mode === "flush" ? LONGEST_WAIT : undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says when `action` is another
  const debounced = useMemo(() => debounce(action, wait, longestWait), [wait, ...dependencies]);

  useEffect(() => {
    if (mode === "cancel") return debounced.cancel;
    appEvents.on("flush:state", debounced.flush);
    return () => {
      appEvents.off("flush:state", debounced.flush);
      debounced.flush();
    };
  }, [debounced, mode]);

  return debounced;
}
