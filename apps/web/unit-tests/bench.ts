import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { UnitTest } from "@sievelab/schemas";
import type { Frame } from "playwright-core";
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
  const results: { name: string; ratio: number; note: string }[] = [];
  for (const [flavor, label] of [
    ["pcre2", "PCRE2"],
    ["javascript", "JavaScript"],
  ] as const) {
    const time = await openTests(flavor, TEST_COUNT, timeRuns);
    const note = `${time.toFixed(0)} ms by the goal of ${GOAL} ms`;
    results.push({ name: `1,000 unit tests with ${label}`, ratio: time / GOAL, note });
  }
  const quiet = await openTests("pcre2", 1, timeTyping);
  const busy = await openTests("pcre2", TEST_COUNT, timeTyping);
  const note = `${busy.toFixed(0)} ms until it is painted, ${quiet.toFixed(0)} ms with one test`;
  const name = "a key press in the pattern while 1,000 unit tests run";
  return [...results, { name, ratio: busy / quiet, note }];
}

/** Opens a workspace with tests, and measures something there. */
async function openTests(
  flavor: string,
  count: number,
  measure: (editor: Frame) => Promise<number>,
): Promise<number> {
  const profile = createProfile();
  const file = join(profile.folder, "tests.svlb");
  writeFileSync(file, createWorkspaceFile(flavor, count));
  const application = await startApplication(profile.folder, { parameters: [file] });
  try {
    const editor = await application.getEditor();
    await editor.getByText(/^\d+ \/ \d+ passed$/).waitFor();
    return await measure(editor);
  } finally {
    await application.kill();
    await profile.remove();
  }
}

async function timeRuns(editor: Frame): Promise<number> {
  const runs: number[] = [];
  while (runs.length < RUNS) {
    const time = editor.evaluate(timeRun);
    await editor.page().keyboard.press("Control+Enter");
    runs.push(await time);
  }
  return getMedian(runs);
}

async function timeTyping(editor: Frame): Promise<number> {
  await editor.getByRole("textbox", { name: "Regular expression" }).press("End");
  return timeKeys(editor, KEYSTROKES, PAUSE);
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

/**
 * Waits for the next run, and gives the time it takes: meanwhile its results cannot be exported. It must
 * last longer than a frame.
 */
async function timeRun(): Promise<number> {
  let start: number | null = null;
  while (true) {
    await new Promise(requestAnimationFrame);
    const isRunning = document.querySelector("[aria-label='Export Results'][data-disabled]");
    if (isRunning) start ??= performance.now();
    else if (start !== null) return performance.now() - start;
  }
}
