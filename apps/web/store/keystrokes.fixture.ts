/*
 * Times how long the store needs for a keystroke, compared with the same change written as plain
 * object spreads. One loaded workspace serves both sides: the store goes back to it before each
 * round, and the spreads start from it without changing it. Each side gives a median, and the
 * result is the quotient of the two, which depends less on the machine than a bare time would.
 */
import { configureStore, type UnknownAction } from "@reduxjs/toolkit";
import { parseRegex } from "@sievelab/regex-parser";
import {
  createRegexEditorState,
  createTestString,
  regexParsed,
  regexParsingStarted,
  testStringChanged,
  toRegexParseSummary,
} from "./regex-editor/index.ts";
import { appReducer, type RootState } from "./root-state.ts";
import { createStoreListeners } from "./store-listeners.ts";
import { createUnitTestsState, type UnitTestResult } from "./unit-tests/unit-tests-slice.ts";
import { selectWorkspaceDirty } from "./workspace/index.ts";

interface Keystroke {
  name: string;
  /** What the editor sends; `text` is what was typed. */
  actions(text: string): UnknownAction[];
  /** The same change by hand, with plain object spreads. */
  spread(state: RootState, text: string): RootState;
}

/**
 * Must be even: the median is read at ROUNDS / 2, here index 1000 of 0 to 1999, and an odd number
 * would give no whole index.
 */
const ROUNDS = 2000;

const options = { flavor: "pcre2", flags: "gm" } as const;
/**
 * Parsed once and outside the clock, so neither side pays for the parser; each round only puts its
 * own text in as the pattern.
 */
const summary = toRegexParseSummary(parseRegex("(a)+", options), options);

const keystrokes: Keystroke[] = [
  {
    name: "a keystroke in one of 20 test strings",
    actions: (value) => [testStringChanged({ value })],
    spread(state, value) {
      const { regexEditor } = state;
      const testStrings = regexEditor.testStrings.map((testString) =>
        testString.key === regexEditor.selectedTestStringKey
          ? { ...testString, value }
          : testString,
      );
      return { ...state, regexEditor: { ...regexEditor, testStrings } };
    },
  },
  {
    name: "a keystroke in the pattern of 200 finished unit tests",
    actions: (regex) => [regexParsingStarted(), regexParsed({ ...summary, regex })],
    spread(state, regex) {
      const parserState = { result: { ...summary, regex }, isParsing: false, hasParsed: true };
      // Another pattern makes every result stale, so all 200 keys are listed here and the results
      // are emptied below.
      const invalidatedTestKeys = state.unitTests.tests.map(({ key }) => key);
      return {
        ...state,
        regexEditor: { ...state.regexEditor, regex, parserState, selectedRegexTokenId: null },
        unitTests: { ...state.unitTests, invalidatedTestKeys, testResults: {} },
      };
    },
  },
];

/** Compares a store update, listeners and the dirty test included, with a change by hand. */
export function measureKeystrokes(): { name: string; ratio: number; note: string }[] {
  const loaded = loadWorkspace();
  const store = configureStore({
    reducer: (state: RootState = loaded, action) =>
      action.type === "bench/reset" ? loaded : appReducer(state, action),
    // As in the built pages, which leave out the checks meant for development.
    middleware: (defaults) =>
      defaults({ immutableCheck: false, serializableCheck: false }).prepend(
        createStoreListeners().middleware,
      ),
  });
  return keystrokes.map(({ name, actions, spread }) => {
    // The clock covers the dispatches and the dirty check, but not the reset, which runs as
    // `prepare` before the start is taken.
    const update = measure(
      (text) => {
        for (const action of actions(text)) store.dispatch(action);
        selectWorkspaceDirty(store.getState());
      },
      () => store.dispatch({ type: "bench/reset" }),
    );
    const byHand = measure((text) => spread(loaded, text));
    const note = `${(update * 1000).toFixed(0)} µs against ${(byHand * 1000).toFixed(1)} µs`;
    return { name, ratio: update / byHand, note };
  });
}

/** The median time of a run in milliseconds. */
function measure(run: (text: string) => unknown, prepare?: () => unknown): number {
  const times = Array.from({ length: ROUNDS }, (_, round) => {
    prepare?.();
    const start = performance.now();
    run(`text ${round}`);
    return performance.now() - start;
  });
  // Without the comparator the numbers would be sorted as text. The median keeps a few slow
  // rounds, such as those with a garbage collection, from counting.
  return times.sort((a, b) => a - b)[ROUNDS / 2]!;
}

function loadWorkspace(): RootState {
  const passed: UnitTestResult = { error: null, comparison: null, steps: 10, time: 0.1 };
  const unitTests = createUnitTestsState(
    Array.from({ length: 200 }, (_, index) => ({
      description: `Test ${index}`,
      testString: "a text that the pattern is tried on",
      compareString: "",
      target: "regex",
      criteria: "DOES_MATCH",
    })),
  );
  // Starts from the initial state of every slice. The results are filed under the keys that the
  // tests have in `unitTests`, so that state must exist first.
  return {
    ...appReducer(undefined, { type: "bench/start" }),
    regexEditor: createRegexEditorState({
      regex: "(a)+",
      testStrings: Array.from({ length: 20 }, () =>
        createTestString("a line of text\n".repeat(50)),
      ),
    }),
    unitTests: {
      ...unitTests,
      testResults: Object.fromEntries(unitTests.tests.map(({ key }) => [key, passed])),
    },
  };
}
