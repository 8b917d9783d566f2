/*
 * Measures in the running application how long the debugger needs to show a trace of a million
 * events and to move by one step in it. A nested quantifier over a text without a match supplies
 * the long trace, which is extended until no more can be recorded. The two timing functions run
 * inside the page, so they can use only their arguments and what the page offers. Each result is a
 * ratio to its goal: above 1 the goal is missed.
 */
import type { Comparison } from "../../../../engines/bench/comparison.ts";
import { createProfile, startApplication } from "../../../../tests/support/application.ts";
import { getMedian } from "../../../../tests/support/key-times.ts";

/** In milliseconds: until a million events are in view, and until a step is painted. */
const OPENING_GOAL = 2000;
const STEP_GOAL = 50;
const STEPS = 20;

/** Tells how long the longest trace takes to open, and a step in it. */
export async function bench(): Promise<Comparison[]> {
  // The application runs on a profile of its own, which is removed at the end.
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  try {
    const editor = await application.getEditor();
    await editor.getByRole("textbox", { name: "Test String" }).fill("a".repeat(28));
    await editor.getByRole("textbox", { name: "Regular expression" }).fill("(a+)+b");
    await editor.getByRole("button", { name: "Debugger" }).click();
    const recordMore = editor.getByRole("button", { name: "Record more" });
    let opening = 0;
    // `count` does not wait. Without this line the loop could end before the first trace is there,
    // leaving `opening` at 0.
    await recordMore.waitFor();
    // Each round overwrites the time of the one before, so only the last recording counts, after
    // which the button is gone.
    while ((await recordMore.count()) > 0) opening = await recordMore.evaluate(timeRecording);
    const steps = await editor.evaluate(timeSteps, STEPS);
    const step = getMedian(steps);
    const describe = (time: number, goal: number) =>
      `${time.toFixed(0)} ms by the goal of ${goal} ms`;
    return [
      {
        name: "a trace of 1,000,000 events opens",
        ratio: opening / OPENING_GOAL,
        note: describe(opening, OPENING_GOAL),
      },
      {
        name: "a step in it is painted",
        ratio: step / STEP_GOAL,
        note: describe(step, STEP_GOAL),
      },
    ];
  } finally {
    // The application goes first, as it was started on the profile's folder.
    await application.kill();
    await profile.remove();
  }
}

/** Presses the button that records, and waits until the new trace is painted. */
async function timeRecording(button: HTMLElement | SVGElement): Promise<number> {
  // The new trace is recognized by a canvas element other than this one. In between there may be
  // none at all, which the loop also waits out.
  const last = document.querySelector("[role=dialog] canvas");
  let next = last;
  const start = performance.now();
  button.dispatchEvent(new MouseEvent("click", { bubbles: true }));
  while (next === null || next === last) {
    await new Promise(requestAnimationFrame);
    next = document.querySelector("[role=dialog] canvas");
  }
  // The canvas has been found in a frame callback, before that frame is painted. The next callback
  // comes after it.
  await new Promise(requestAnimationFrame);
  return performance.now() - start;
}

async function timeSteps(count: number): Promise<number[]> {
  const times: number[] = [];
  const key = { key: "ArrowRight", shiftKey: true, bubbles: true, cancelable: true };
  while (times.length < count) {
    const start = performance.now();
    // The key goes to whatever has the focus, as a real key press would.
    document.activeElement?.dispatchEvent(new KeyboardEvent("keydown", key));
    // The message arrives once the frame that begins here is drawn.
    await new Promise(requestAnimationFrame);
    const { port1, port2 } = new MessageChannel();
    await new Promise((resolve) => {
      port1.onmessage = resolve;
      port2.postMessage(null);
    });
    times.push(performance.now() - start);
  }
  return times;
}
