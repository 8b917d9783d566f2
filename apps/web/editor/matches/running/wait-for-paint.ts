/** In milliseconds; the frames of a page out of view stand still. */
const LONGEST_WAIT = 50;

/** Waits until the page has painted what it shows now. */
export function waitForPaint(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, LONGEST_WAIT);
    requestAnimationFrame(() => {
      clearTimeout(timer);
      // The frame is painted after this callback.
      setTimeout(resolve);
    });
  });
}
