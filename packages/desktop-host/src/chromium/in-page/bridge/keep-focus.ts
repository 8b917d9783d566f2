/**
 * Gives the focus back to the element that had it before a menu of the window or another view took
 * it. The browser forgets the element, since the other page runs in another process.
 */
export function keepFocus(): void {
  let leaving: HTMLElement | null = null;
  let waiting: HTMLElement | null = null;
  addEventListener("focusout", (event) => {
    const target = event.composedPath()[0];
    leaving = target instanceof HTMLElement ? target : null;
    // An element that the page itself leaves does so without the whole page losing the focus.
    setTimeout(() => {
      leaving = null;
    });
  });
  addEventListener("blur", (event) => {
    if (event.target === globalThis) waiting = leaving;
  });
  addEventListener("focus", (event) => {
    if (event.target !== globalThis) return;
    const isFree = document.activeElement === null || document.activeElement === document.body;
    if (isFree && waiting?.isConnected) waiting.focus({ preventScroll: true });
    waiting = null;
  });
}
