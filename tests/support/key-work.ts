import type { Page } from "playwright-core";
import { getMedian } from "./key-times.ts";

/** One entry of the browser's record. Times are in microseconds. */
interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  ts: number;
  /** What the thread had computed by then, and within the event: waiting does not count. */
  tts?: number;
  tdur?: number;
  args: { data?: { type?: string } };
}

/** Between two key presses, in milliseconds: time for all that follows the paint. */
const PAUSE = 250;

/**
 * Presses a key again and again. Gives the median of what the page computes from the key until the
 * frame that shows it, in milliseconds: unlike the time on the clock it hardly depends on what else
 * the machine has to do.
 */
export async function measureKeyWork(window: Page, key: string, count: number): Promise<number> {
  const browser = window.context().browser()!;
  await browser.startTracing(window, { categories: ["devtools.timeline"] });
  for (let pressed = 0; pressed < count; pressed++) {
    await window.keyboard.press(key);
    await window.waitForTimeout(PAUSE);
  }
  const trace: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()));
  const events = trace.traceEvents
    .filter(({ tts }) => tts !== undefined)
    .sort((a, b) => a.ts - b.ts);
  const keys = events.filter(({ args }) => args.data?.type === "keydown");
  return getMedian(
    keys.flatMap((key) => {
      const paint = events.find(
        ({ name, pid, tid, ts }) =>
          name === "Layerize" && pid === key.pid && tid === key.tid && ts > key.ts,
      );
      return paint ? (paint.tts! + (paint.tdur ?? 0) - key.tts!) / 1000 : [];
    }),
  );
}
