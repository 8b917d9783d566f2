/**
 * Keeps the browser from its usual answer to an event and hides that from the page, which goes on
 * as if it were asked first. Chromium's own keys and menus open browser windows, so its answer must
 * never come, not even when the page stops the event on its way. Returns whether the page itself
 * prevented the default, to be asked once the event has been everywhere.
 */
export function holdDefault(event: Event): () => boolean {
  event.preventDefault();
  let preventedByPage = false;
  Object.defineProperties(event, {
    defaultPrevented: { get: () => preventedByPage },
    preventDefault: {
      value: () => {
        preventedByPage = true;
      },
    },
  });
  return () => preventedByPage;
}

/** Runs once the event has reached all its listeners. */
export function afterEvent(action: () => void): void {
  setTimeout(action);
}
