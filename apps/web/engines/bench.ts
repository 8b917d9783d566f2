/*
 * Drives the running application through Playwright and sets the time the page waits for an answer
 * against the time the engine itself reports. `recordRuns` replaces the page's `Worker` with one
 * that keeps times; workers made before that go unrecorded. After each change of flavour,
 * `waitForRun` fetches the next entry of `window.engineRuns` by its position, and the entry
 * becomes one `Comparison`.
 */
import type { Frame } from "playwright-core";
import type { Comparison } from "../../../engines/bench/comparison.ts";
import { createProfile, startApplication } from "../../../tests/support/application.ts";
import { getAllFlavorInfos } from "./flavor-registry.ts";

const PATTERN = "([0-9])-([0-9])-([0-9])";
const TEXT = "1-2-3 ".repeat(100_000);

/** In milliseconds: until the engine was loaded, from question to answer, and what the engine took of that. */
interface Run {
  loading: number;
  answering: number;
  engine: number;
}

declare global {
  interface Window {
    engineRuns?: Run[];
  }
}

/** Goes through the flavours, and measures how long each lets the page wait for 100,000 matches. */
export async function bench(): Promise<Comparison[]> {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  try {
    const editor = await application.getEditor();
    await editor.evaluate(recordRuns);
    await editor.getByRole("textbox", { name: "Regular expression" }).fill(PATTERN);
    await editor.getByRole("textbox", { name: "Test String" }).evaluate((element, text) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData("text/plain", text);
      const options = { clipboardData, bubbles: true, cancelable: true };
      element.dispatchEvent(new ClipboardEvent("paste", options));
    }, TEXT);

    await editor.getByText(/^100,000 matches$/).waitFor();

    // Basic POSIX syntax would want another pattern, and has the same engine.
    const labels = getAllFlavorInfos()
      .filter(({ flavor }) => flavor !== "posix_bre")
      .map(({ label }) => label)
      .reverse();
    const results: Comparison[] = [];
    for (const label of labels) {
      await editor.getByRole("button", { name: /^Flavor/ }).click();
      await editor.getByRole("menuitemradio", { name: label, exact: true }).click();
      // The number of results so far is the index of the next run, so each change of flavour must
      // add exactly one; a surplus run would shift the labels of those after it.
      const { loading, answering, engine } = await waitForRun(editor, results.length);
      // With 150 ms to the answer and 100 ms in the engine, the note says 50 ms and the ratio is
      // 1.5.
      const others = Math.round(answering - engine);
      results.push({
        name: `${label}: 100,000 matches with three groups reach the page`,
        ratio: answering / engine,
        note: `${others} ms besides the engine, which loads in ${Math.round(loading)} ms`,
      });
    }
    return results;
  } finally {
    await application.kill();
    await profile.remove();
  }
}

/** Notes in the page how the first run of each new worker went. */
function recordRuns(): void {
  // Playwright sends the source of this function to the page, so it can use no values from the
  // module around it, only types.
  const runs: Run[] = [];
  window.engineRuns = runs;
  window.Worker = class extends Worker {
    #asked = 0;

    constructor(url: string | URL, options?: WorkerOptions) {
      super(url, options);
      const start = performance.now();
      let ready = 0;
      let hasRun = false;
      this.addEventListener("message", ({ data }) => {
        const now = performance.now();
        if (data.type === "ready") {
          ready = now;
        } else if (!hasRun) {
          hasRun = true;
          const { time } = data.payload;
          runs.push({ loading: ready - start, answering: now - this.#asked, engine: time });
        }
      });
    }

    override postMessage(message: unknown): void {
      // Each message overwrites the time, so an answer is measured from the latest one posted
      // before it.
      this.#asked = performance.now();
      super.postMessage(message);
    }
  };
}

async function waitForRun(editor: Frame, number: number): Promise<Run> {
  const run = await editor.waitForFunction((number) => window.engineRuns![number], number);
  return (await run.jsonValue())!;
}
