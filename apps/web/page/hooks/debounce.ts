/** A function whose calls wait for a pause; only the last of them runs. */
export interface Debounced<Args extends unknown[]> {
  (...args: Args): void;
  /** Runs the waiting call now. */
  flush(): void;
  /** Drops the waiting call. */
  cancel(): void;
}

/**
 * Makes a function that runs `action` once no call has come for `wait` milliseconds, and also amid
 * calls that never pause, `longestWait` milliseconds after the first of them.
 */
export function debounce<Args extends unknown[]>(
  action: (...args: Args) => void,
  wait: number,
  longestWait = Number.POSITIVE_INFINITY,
): Debounced<Args> {
  let waiting: { args: Args; since: number; timer: ReturnType<typeof setTimeout> } | null = null;

  function cancel(): void {
    if (waiting) clearTimeout(waiting.timer);
    waiting = null;
  }

  function flush(): void {
    const call = waiting;
    // First, so that an action that reads the flushed store does not run itself again.
    cancel();
    if (call) action(...call.args);
  }

  function schedule(...args: Args): void {
    const now = performance.now();
    const since = waiting?.since ?? now;
    cancel();
    const rest = since + longestWait - now;
    const timer = setTimeout(flush, Math.min(wait, rest));
    waiting = { args, since, timer };
    // The browser leaves timers for later while it is busy with key presses.
    if (rest < 0) queueMicrotask(flush);
  }

  return Object.assign(schedule, { flush, cancel });
}
