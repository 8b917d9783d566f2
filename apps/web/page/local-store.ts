/**
 * Runs an operation on the page's local storage. What goes wrong there is logged, and costs the user
 * a remembered choice at most; only a caller that says so gets the error itself.
 */
function attempt<Result>(operation: () => Result, quiet: boolean): Result | null {
  try {
    return operation();
  } catch (error) {
    console.error(error);
    if (!quiet) throw error;
    return null;
  }
}

/** Values that outlast the page, kept as JSON in its local storage. */
export const localStore = {
  /** The value as it was stored, maybe by an older version; null when there is none. */
  get(key: string, quiet = true): unknown {
    return attempt(() => JSON.parse(localStorage.getItem(key) ?? "null"), quiet);
  },

  save(key: string, value: unknown, quiet = true): void {
    attempt(() => localStorage.setItem(key, JSON.stringify(value)), quiet);
  },

  /** Whether nothing was ever stored; null when the storage cannot be read. */
  isEmpty(): boolean | null {
    return attempt(() => localStorage.length === 0, true);
  },

  delete(key: string, quiet = true): void {
    attempt(() => localStorage.removeItem(key), quiet);
  },
};
