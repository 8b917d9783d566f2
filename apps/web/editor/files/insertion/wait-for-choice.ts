/** Asks the user something and waits for the answer; null when the signal is aborted before. */
export function waitForChoice<Choice>(
  signal: AbortSignal,
  ask: (answer: (choice: Choice | null) => void) => void,
): Promise<Choice | null> {
  return new Promise((resolve) => {
    if (signal.aborted) return resolve(null);
    signal.addEventListener("abort", () => resolve(null), { once: true });
    ask(resolve);
  });
}
