import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { UnitTest } from "@sievelab/schemas";
import { createProfile, startApplication } from "../../../tests/support/application.ts";
import { getMedian, timeKeys } from "../../../tests/support/key-times.ts";

const TEST_COUNT = 1000;
/** In milliseconds, for all tests together. */
const GOAL = 2000;
const RUNS = 5;
const KEYSTROKES = 10;
/** In milliseconds. Half a second after a key press the tests begin to run: the next one comes amid them. */
const PAUSE = 600;

/** Tells how long a thousand tests take, and what a key press in the pattern takes meanwhile. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const [run, key] = await timeTests("pcre2", TEST_COUNT);
  const [scriptRun] = await timeTests("javascript", TEST_COUNT);
  const [, quietKey] = await timeTests("pcre2", 1);
  const describeRun = (time: number) => `${time.toFixed(0)} ms by the goal of ${GOAL} ms`;
  return [
    { name: "1,000 unit tests with PCRE2", ratio: run / GOAL, note: describeRun(run) },
    {
      name: "1,000 unit tests with JavaScript",
      ratio: scriptRun / GOAL,
      note: describeRun(scriptRun),
    },
    {
      name: "a key press in the pattern while 1,000 unit tests run",
      ratio: key / quietKey,
      note: `${key.toFixed(0)} ms until it is painted, ${quietKey.toFixed(0)} ms with one test`,
    },
  ];
}

/** Opens a workspace with tests. Gives the medians of their runs and of key presses, in milliseconds. */
async function timeTests(flavor: string, count: number): Promise<[run: number, key: number]> {
  const profile = createProfile();
  const file = join(profile.folder, "tests.svlb");
  writeFileSync(file, createWorkspaceFile(flavor, count));
  const application = await startApplication(profile.folder, { parameters: [file] });
  try {
    const editor = await application.getEditor();
    await editor.getByText(/^\d+ \/ \d+ passed$/).waitFor();
    const runs: number[] = [];
    while (runs.length < RUNS) {
      const time = editor.evaluate(timeRun);
      await application.window.keyboard.press("Control+Enter");
      runs.push(await time);
    }
    await editor.getByRole("textbox", { name: "Regular expression" }).press("End");
    return [getMedian(runs), await timeKeys(editor, KEYSTROKES, PAUSE)];
  } finally {
    await application.kill();
    await profile.remove();
  }
}

function createWorkspaceFile(flavor: string, count: number): string {
  const unitTests = Array.from(
    { length: count },
    (_, index): UnitTest => ({
      key: `test-${index}`,
      description: null,
      testString: `Lovelace ${index}, Ada`,
      compareString: "Ada",
      target: 2,
      criteria: "EQUALS",
    }),
  );
  const workspace = {
    regex: "([\\w ]+), (\\w+)",
    flags: "gm",
    delimiter: "/",
    flavor,
    substString: "",
    extractionString: "",
    testStrings: [{ key: "text", name: null, value: null, disabled: false }],
    selectedTestStringKey: "text",
    persistedEditorMode: "unit-tests",
    unitTests,
    pipeline: { initialInput: "", layers: [], selectedLayerKey: null },
  };
  return JSON.stringify({ format: "sievelab-workspace", version: 1, workspace });
}

/** Waits for the next run, and gives the time it takes: meanwhile its results cannot be exported. */
async function timeRun(): Promise<number> {
  let start: number | null = null;
  while (true) {
    await new Promise(requestAnimationFrame);
    const isRunning = document.querySelector("[aria-label='Export Results'][data-disabled]");
    if (isRunning) start ??= performance.now();
    else if (start !== null) return performance.now() - start;
  }
}
