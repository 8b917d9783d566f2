/** A function whose calls wait for a pause; only the last of them runs. */
export interface Debounced<Args extends unknown[]> {
  (...args: Args): void;
  /** Runs the waiting call now. */
  flush(): void;
  /** Drops the waiting call. */
  cancel(): void;
}

/** Makes a function that runs `action` once no call has come for `wait` milliseconds. */
export function debounce<Args extends unknown[]>(
  action: (...args: Args) => void,
  wait: number,
): Debounced<Args> {
  let waiting: { args: Args; timer: ReturnType<typeof setTimeout> } | null = null;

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
    cancel();
    waiting = { args, timer: setTimeout(flush, wait) };
  }

  return Object.assign(schedule, { flush, cancel });
}
