import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { UnitTest } from "@sievelab/schemas";
import { arraysEqualBy, createRandomKey, type WithoutKey, withNewKey } from "../../page/index.ts";
import { regexParsed } from "../regex-editor/regex-editor-slice.ts";
import type { RootState } from "../root-state.ts";
import { workspaceClosed, workspaceLoaded } from "../workspace/workspace-actions.ts";

/** The outcome of a test's last run. */
export interface UnitTestResult {
  /** Why the test failed, as the user reads it; null when it passed. */
  error: string | null;
  comparison: UnitTestComparison | null;
  /** The steps that the engine took. */
  steps: number | null;
  /** In milliseconds. */
  time: number | null;
}

/** What was compared, for display; `actual` is null for a group that took no part. */
interface UnitTestComparison {
  expected: string;
  actual: string | null;
}

/** The result of one test as a run reports it. */
export type UnitTestReport = Pick<UnitTestResult, "error"> &
  Partial<UnitTestResult> & { key: string };

export type UnitTestFilter = "all" | "pass" | "fail";

/**
 * The unit tests of the loaded workspace. A test waits (its key is invalidated), runs, or has a
 * result.
 */
export interface UnitTestsState {
  tests: UnitTest[];
  /** Tests that wait for a run. */
  invalidatedTestKeys: string[];
  /** By test key; a test without an entry has no valid result. */
  testResults: Record<string, UnitTestResult>;
  /** Tests of the run in progress that have no result yet. */
  runningTestKeys: string[];
  testFilter: UnitTestFilter;
  /** Tests whose details are open. */
  expandedTestKeys: string[];
  /** The test to scroll to and mark; a new record asks for it again. */
  highlightedTest: { key: string } | null;
  /** The test whose input takes the keyboard focus once it is shown. */
  focusTestKey: string | null;
}

/** The state of a workspace without unit tests. */
export function createEmptyUnitTestsState(): UnitTestsState {
  return {
    tests: [],
    invalidatedTestKeys: [],
    testResults: {},
    runningTestKeys: [],
    testFilter: "all",
    expandedTestKeys: [],
    highlightedTest: null,
    focusTestKey: null,
  };
}

/** The state of tests that a saved workspace holds; none of them waits for a run. */
export function createUnitTestsState(tests: readonly WithoutKey<UnitTest>[]): UnitTestsState {
  return { ...createEmptyUnitTestsState(), tests: tests.map(withNewKey) };
}

const unitTestsSlice = createSlice({
  name: "unitTests",
  initialState: createEmptyUnitTestsState,
  reducers: {
    unitTestAdded: {
      reducer(state, { payload }: PayloadAction<UnitTest>) {
        addTest(state, payload);
      },
      prepare: () => ({ payload: createUnitTest() }),
    },

    unitTestsAdded: {
      reducer(state, { payload }: PayloadAction<UnitTest[]>) {
        for (const test of payload) addTest(state, test);
      },
      prepare: (tests: WithoutKey<UnitTest>[]) => ({ payload: tests.map(withNewKey) }),
    },

    unitTestDuplicated: {
      reducer(state, { payload }: PayloadAction<{ key: string; newKey: string }>) {
        const test = state.tests.find(({ key }) => key === payload.key);
        if (test) addTest(state, { ...test, key: payload.newKey });
      },
      prepare: (key: string) => ({ payload: { key, newKey: createRandomKey() } }),
    },

    unitTestRemoved(state, { payload: key }: PayloadAction<string>) {
      const index = state.tests.findIndex((test) => test.key === key);
      if (index === -1) throw new Error(`Unable to find test for key "${key}"`);
      state.tests.splice(index, 1);
      removeItem(state.expandedTestKeys, key);
      removeItem(state.invalidatedTestKeys, key);
      removeItem(state.runningTestKeys, key);
      delete state.testResults[key];
      if (state.highlightedTest?.key === key) state.highlightedTest = null;
    },

    /** Replaces a test's fields; its result stays when only the description is another. */
    unitTestModified(
      state,
      { payload: { key, test } }: PayloadAction<{ key: string; test: WithoutKey<UnitTest> }>,
    ) {
      const index = state.tests.findIndex((present) => present.key === key);
      const previous = state.tests[index];
      if (!previous) {
        console.warn(`Tried to update unit test with ${key} but could not find it`);
        return;
      }
      const isSameCheck =
        previous.testString === test.testString &&
        previous.compareString === test.compareString &&
        previous.target === test.target &&
        previous.criteria === test.criteria;
      state.tests[index] = { ...test, key };
      if (!isSameCheck) invalidateTests(state, [key]);
    },

    /** Has the given tests run again, or all of them when there is no list. */
    unitTestsInvalidated: {
      reducer(state, { payload: keys }: PayloadAction<string[] | undefined>) {
        if (keys) invalidateTests(state, keys);
        else invalidateAllTests(state);
      },
      prepare: (keys?: string[]) => ({ payload: keys }),
    },

    unitTestingStarted(state, { payload: keys }: PayloadAction<string[]>) {
      state.runningTestKeys = keys;
      state.invalidatedTestKeys = [];
      for (const key of keys) delete state.testResults[key];
    },

    unitTestingStatusChanged(state, { payload: reports }: PayloadAction<UnitTestReport[]>) {
      for (const { key, error, comparison = null, steps = null, time = null } of reports) {
        state.testResults[key] = { error, comparison, steps, time };
      }
      const reported = new Set(reports.map(({ key }) => key));
      state.runningTestKeys = state.runningTestKeys.filter((key) => !reported.has(key));
    },

    unitTestingFinished(state) {
      if (state.runningTestKeys.length > 0) state.runningTestKeys = [];
    },

    unitTestDetailsChanged(state, { payload }: PayloadAction<string[]>) {
      state.expandedTestKeys = payload;
    },

    unitTestDetailsToggled({ expandedTestKeys }, { payload: key }: PayloadAction<string>) {
      if (!removeItem(expandedTestKeys, key)) expandedTestKeys.push(key);
    },

    unitTestOpened(state, { payload: key }: PayloadAction<string>) {
      state.testFilter = "all";
      addItem(state.expandedTestKeys, key);
      state.highlightedTest = { key };
    },

    /** The focus that was asked for has been taken. */
    unitTestInputFocused(state) {
      state.focusTestKey = null;
    },

    unitTestHighlightCleared(state) {
      state.highlightedTest = null;
    },

    unitTestFilterChanged(state, { payload }: PayloadAction<UnitTestFilter>) {
      state.testFilter = payload;
    },

    /**
     * Puts some of the tests into a new order. They share out the places that they held among
     * themselves, so tests that a filter hides stay where they are.
     */
    unitTestOrderChanged(state, { payload: reordered }: PayloadAction<UnitTest[]>) {
      const keys = new Set(reordered.map((test) => test.key));
      const next = reordered.values();
      state.tests = state.tests.map((test) =>
        keys.has(test.key) ? (next.next().value ?? test) : test,
      );
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(regexParsed, invalidateAllTests)
      .addCase(workspaceLoaded, (_, { payload }) => payload.unitTests)
      .addCase(workspaceClosed, createEmptyUnitTestsState),
});

function createUnitTest(): UnitTest {
  return {
    key: createRandomKey(),
    description: null,
    testString: "",
    compareString: "",
    target: "regex",
    criteria: "DOES_MATCH",
  };
}

/** Appends a test, opened and with the focus on it; no filter may hide it. */
function addTest(state: UnitTestsState, test: UnitTest): void {
  state.tests.push(test);
  state.expandedTestKeys.push(test.key);
  state.invalidatedTestKeys.push(test.key);
  state.testFilter = "all";
  state.focusTestKey = test.key;
}

function invalidateTests(state: UnitTestsState, keys: readonly string[]): void {
  const present = new Set(state.invalidatedTestKeys);
  // All at once: a draft is slow to search, and there may be thousands.
  const added = keys.filter((key) => !present.has(key));
  if (added.length > 0) state.invalidatedTestKeys.push(...added);
  for (const key of keys) delete state.testResults[key];
}

function invalidateAllTests(state: UnitTestsState): void {
  const keys = state.tests.map((test) => test.key);
  if (keys.length === 0) return;
  if (!arraysEqualBy(state.invalidatedTestKeys, keys)) state.invalidatedTestKeys = keys;
  if (Object.keys(state.testResults).length > 0) state.testResults = {};
}

function addItem(list: string[], item: string): void {
  if (!list.includes(item)) list.push(item);
}

/** Tells whether the item was there. */
function removeItem(list: string[], item: string): boolean {
  const index = list.indexOf(item);
  if (index === -1) return false;
  list.splice(index, 1);
  return true;
}

export const unitTestsReducer = unitTestsSlice.reducer;

export const {
  unitTestAdded,
  unitTestsAdded,
  unitTestDuplicated,
  unitTestRemoved,
  unitTestModified,
  unitTestsInvalidated,
  unitTestingStarted,
  unitTestingStatusChanged,
  unitTestingFinished,
  unitTestDetailsChanged,
  unitTestDetailsToggled,
  unitTestOpened,
  unitTestInputFocused,
  unitTestHighlightCleared,
  unitTestFilterChanged,
  unitTestOrderChanged,
} = unitTestsSlice.actions;

/** How much of the run in progress is done, in percent of all tests; null when nothing runs. */
export function selectUnitTestProgress({ unitTests }: RootState): number | null {
  const { tests, runningTestKeys, testResults } = unitTests;
  if (runningTestKeys.length === 0 || tests.length === 0) return null;
  const finished = tests.filter((test) => Object.hasOwn(testResults, test.key));
  return (finished.length / tests.length) * 100;
}

/** Tells whether every test has a result for the present pattern. */
export function selectUnitTestsFinished({ regexEditor, unitTests }: RootState): boolean {
  const { tests, runningTestKeys, testResults } = unitTests;
  return (
    regexEditor.parserState.hasParsed &&
    runningTestKeys.length === 0 &&
    tests.length > 0 &&
    tests.every((test) => Object.hasOwn(testResults, test.key))
  );
}
