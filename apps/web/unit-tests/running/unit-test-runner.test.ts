/*
 * Drives the runner through a real store and a real JavaScript engine, with a match runner in
 * between that records each text and can fail on chosen ones. A test opens a page, changes the
 * state through its helpers, then lets it settle and compares which texts ran and how each test
 * stands. Where a run has to be caught in the middle, one task is awaited first, and the next step
 * then cuts the run short.
 */
import { configureStore } from "@reduxjs/toolkit";
import { openEngine } from "@sievelab/engines/open-engine";
import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { getRegexParserOptions, MatchResult, type MatchRunner } from "../../engines/index.ts";
import {
  appReducer,
  regexParsed,
  regexParsingStarted,
  settingsUpdated,
  workspaceClosed,
} from "../../store/index.ts";
import { toRegexParseSummary } from "../../store/regex-editor/regex-parse-summary.ts";
import { unitTestModified, unitTestsAdded } from "../../store/unit-tests/index.ts";
import { UnitTestRunner } from "./unit-test-runner.ts";

const engine = await openEngine("javascript");

/** What becomes of a run over one of these texts. */
const failures: Record<string, Awaited<ReturnType<MatchRunner["runMatch"]>> | undefined> = {
  slow: { status: "timeout" },
  odd: { status: "engine-error", error: -47 },
  lost: { status: "fatal-error", phase: "init", error: "No such file" },
};

const matches = {
  description: null,
  compareString: "",
  target: "regex",
  criteria: "DOES_MATCH",
} as const;

/** A page whose tests want a match in each of the texts; `a+` stands in its editor. */
function openTests(...texts: string[]) {
  const store = configureStore({ reducer: appReducer });
  const { dispatch, getState } = store;
  // The texts run since the last `settle`, which empties the list.
  let runs: string[] = [];
  const matchRunner: MatchRunner = {
    async runMatch(payload, { signal, workerOptions }) {
      runs.push(payload.testString);
      // `runUnitTest` takes `g` out of the flags, so `m` alone must arrive here.
      expect(payload.flags).toBe("m");
      // Leaves a gap in which a test can end the run. The text is recorded before it, so a run
      // that is cut short still shows in the list.
      await nextTask();
      if (signal.aborted) return { status: "aborted" };
      const failure = failures[payload.testString];
      if (failure) return failure;
      const { packedMatchResult } = engine.match(payload, workerOptions);
      const result = new MatchResult(packedMatchResult, payload.testString);
      return { status: "success", data: { result, time: 1, steps: null, debugTrace: null } };
    },
    // Nothing to close: the engine is shared by all pages of these tests.
    dispose() {},
  };
  dispatch(unitTestsAdded(texts.map((testString) => ({ ...matches, testString }))));
  const page = {
    dispatch,
    runner: new UnitTestRunner(store, matchRunner),
    parse(regex: string) {
      const options = getRegexParserOptions(getState().regexEditor);
      dispatch(regexParsed(toRegexParseSummary(parseRegex(regex, options), options)));
    },
    edit(index: number, change: { description?: string; testString?: string }) {
      const { key, ...fields } = getState().unitTests.tests[index]!;
      dispatch(unitTestModified({ key, test: { ...fields, ...change } }));
    },
    /** Waits for the end of all runs. Gives the texts that were run, and each test's error. */
    async settle() {
      // At least one task passes even when nothing is running, so a text that runs against
      // expectation has time to be recorded.
      do await nextTask();
      while (getState().unitTests.runningTestKeys.length > 0);
      const { tests, testResults, invalidatedTestKeys } = getState().unitTests;
      const done = runs.join(" ");
      runs = [];
      // The texts come first, then one entry for each test. "waits" goes before any stored error;
      // null is a pass, and undefined means there is no result.
      return [
        done,
        ...tests.map(({ key }) =>
          invalidatedTestKeys.includes(key) ? "waits" : testResults[key]?.error,
        ),
      ];
    },
  };
  // Comes last, when the tests are in the store and the runner watches it, so that this pattern
  // sets off their first run.
  page.parse("a+");
  return page;
}

/**
 * Timers without a delay fire in the order they were set. After one such wait in a test, the run
 * of the first text has ended and that of the second has begun.
 */
function nextTask(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve));
}

const noMatch = "Expected regex to match, but did not.";

test("what an edit makes stale runs by itself, in the order of the list", async () => {
  const { parse, edit, settle } = openTests("a", "b", "ab");
  expect(await settle()).toEqual(["a b ab", null, noMatch, null]);
  edit(0, { description: "the first" });
  expect(await settle()).toEqual(["", null, noMatch, null]);
  edit(2, { testString: "c" });
  edit(1, { testString: "ba" });
  // The edit of test 2 starts "c". The edit of test 1 cuts that off and starts again with both, in
  // the order of the list: "ba", then "c".
  expect(await settle()).toEqual(["c ba c", null, null, noMatch]);
  parse("c");
  expect(await settle()).toEqual(["a ba c", noMatch, noMatch, null]);
});

test("while the pattern is typed or wrong, nothing runs; what was cut short runs later", async () => {
  const { dispatch, parse, settle } = openTests("a", "b", "ab");
  await nextTask();
  dispatch(regexParsingStarted());
  // "a" waits as well, though its run had ended: its report was still being gathered, and ending a
  // run drops what is gathered.
  expect(await settle()).toEqual(["a b", "waits", "waits", "waits"]);
  parse("(");
  expect(await settle()).toEqual(["", "waits", "waits", "waits"]);
  parse("b");
  expect(await settle()).toEqual(["a b ab", noMatch, null, null]);
});

test("tests that wait for the user run all at once, until one is edited", async () => {
  const { dispatch, runner, edit, settle } = openTests("a", "b", "ab");
  dispatch(settingsUpdated({ autoRunUnitTests: false }));
  edit(0, { testString: "aa" });
  expect((await settle()).slice(1)).toEqual(["waits", "waits", "waits"]);
  runner.runAll();
  expect(await settle()).toEqual(["aa b ab", null, noMatch, null]);
  runner.runAll();
  await nextTask();
  runner.runAll();
  // The edited test becomes stale and may not run by itself, so the whole run is put off. The
  // other two were still listed as running and wait with it.
  edit(2, { testString: "b" });
  expect((await settle()).slice(1)).toEqual(["waits", "waits", "waits"]);
});

test("an engine's failure is that of one test, unless there is no engine", async () => {
  const halted =
    "Catastrophic backtracking was detected and execution of the expression was halted.";
  // A timeout and an engine error each stay with their own test, and the run goes on to "a".
  expect(await openTests("slow", "odd", "a").settle()).toEqual([
    "slow odd a",
    "Internal engine error: TIMEOUT_ERROR",
    `Internal engine error: ${halted}`,
    null,
  ]);
  const lost = "Internal engine error: FAILED_TO_INITIALIZE_ENGINE";
  // After "lost" fails in the init phase no further text runs, yet the two tests behind it get the
  // same error.
  expect(await openTests("a", "lost", "a", "a").settle()).toEqual([
    "a lost",
    null,
    lost,
    lost,
    lost,
  ]);
});

test("a run leaves nothing in the next workspace, and its rest to the next runner", async () => {
  const closed = openTests("a", "b");
  await nextTask();
  closed.dispatch(workspaceClosed());
  closed.dispatch(unitTestsAdded([{ ...matches, testString: "c" }]));
  // One entry for one test: the keys of the two old tests, cut off in their run, bring nothing
  // into the new list.
  expect(await closed.settle()).toEqual(["a b", "waits"]);

  const left = openTests("a", "b");
  await nextTask();
  // Disposing puts the run off instead of dropping it, so both tests are marked as stale for a
  // later runner.
  left.runner.dispose();
  expect(await left.settle()).toEqual(["a b", "waits", "waits"]);
});
