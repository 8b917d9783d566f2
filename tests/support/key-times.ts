import type { Frame } from "playwright-core";

declare global {
  interface Window {
    keyTimes?: number[];
  }
}

/**
 * Presses a letter again and again, with a pause in milliseconds after each. Gives the median of the
 * times until the page was painted.
 */
export async function timeKeys(page: Frame, count: number, pause: number): Promise<number> {
  await page.evaluate(record);
  for (let pressed = 0; pressed < count; pressed++) {
    await page.page().keyboard.press("a");
    await page.waitForTimeout(pause);
  }
  return getMedian(await page.evaluate(() => window.keyTimes?.splice(0) ?? []));
}

/** Notes how long each key press takes until the page is painted, from now on. */
function record(): void {
  if (window.keyTimes) return;
  const times: number[] = [];
  window.keyTimes = times;
  document.addEventListener(
    "keydown",
    () => {
      const start = performance.now();
      // The message arrives once the frame that begins here is drawn.
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => times.push(performance.now() - start);
      requestAnimationFrame(() => port2.postMessage(null));
    },
    true,
  );
}

export function getMedian(times: readonly number[]): number {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? Number.NaN;
}
