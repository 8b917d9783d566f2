/*
 * Checks the unit tests' reducer and selectors by folding actions over plain states. Most cases
 * start from `finished`, four tests with results, and follow keys as they move between waiting,
 * running and having a result. The selectors need the whole root state, so `withTests` puts a unit
 * tests state into an otherwise initial one.
 */
import type { UnknownAction } from "@reduxjs/toolkit";
import type { UnitTest } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { regexParsed } from "../regex-editor/regex-editor-slice.ts";
import type { RegexParseSummary } from "../regex-editor/regex-parse-summary.ts";
import { appReducer, type RootState } from "../root-state.ts";
import {
  createEmptyUnitTestsState,
  selectUnitTestProgress,
  selectUnitTestsFinished,
  type UnitTestsState,
  unitTestAdded,
  unitTestDetailsToggled,
  unitTestDuplicated,
  unitTestFilterChanged,
  unitTestingFinished,
  unitTestingStarted,
  unitTestingStatusChanged,
  unitTestModified,
  unitTestOpened,
  unitTestOrderChanged,
  unitTestRemoved,
  unitTestsAdded,
  unitTestsInvalidated,
  unitTestsReducer,
} from "./unit-tests-slice.ts";

/**
 * Applies the actions from left to right. The reducer returns new states and leaves its input
 * alone, so the cases can share `finished`.
 */
function reduce(state: UnitTestsState, ...actions: UnknownAction[]): UnitTestsState {
  return actions.reduce(unitTestsReducer, state);
}

const fields = {
  description: null,
  testString: "t",
  compareString: "",
  target: "regex",
  criteria: "DOES_MATCH",
} as const;
const tests: UnitTest[] = ["A", "B", "C", "D"].map((key) => ({ ...fields, key }));
const passed = { error: null, comparison: null, steps: 1, time: 1 };

/** Four tests, all passed. */
const finished: UnitTestsState = {
  ...createEmptyUnitTestsState(),
  tests,
  testResults: Object.fromEntries(tests.map(({ key }) => [key, passed])),
};

/**
 * Its content does not matter here: the reducer reacts to the parse itself and reads nothing from
 * the payload.
 */
const summary = {
  regex: "",
  flags: "gm",
  delimiter: "/",
  flavor: "pcre2",
  captureGroupCount: 0,
  patternError: false,
  definedSubpatterns: [],
  subpatternNames: [],
  subpatternByName: {},
  subpatternByNumber: {},
} as const satisfies RegexParseSummary;

test("a new test is open, waits, has the focus and is never filtered out", () => {
  // The filter is set to "fail" first; otherwise "all" below would merely be the initial value and
  // not show that adding resets it.
  const state = reduce(createEmptyUnitTestsState(), unitTestFilterChanged("fail"), unitTestAdded());
  const [added] = state.tests;
  expect(added).toMatchObject({ ...fields, testString: "" });
  expect(state).toMatchObject({
    testFilter: "all",
    expandedTestKeys: [added?.key],
    invalidatedTestKeys: [added?.key],
    focusTestKey: added?.key,
  });
  // The two added tests have equal fields, so only fresh keys tell them apart: one test plus two
  // gives three distinct keys. Each addition takes over the focus, which leaves it with the last.
  const more = reduce(state, unitTestsAdded([fields, fields]));
  expect(new Set(more.tests.map(({ key }) => key)).size).toBe(3);
  expect(more.focusTestKey).toBe(more.tests[2]?.key);
});

// Waiting keys come in the order in which they were asked for, hence D before A. An empty list
// invalidates nothing, whereas no list at all means every test.
test.each<[string, UnknownAction, waiting: string[], withResult: string[]]>([
  ["another description", modify({ description: "d" }), [], ["A", "B", "C", "D"]],
  ["another text", modify({ testString: "u" }), ["B"], ["A", "C", "D"]],
  ["some tests", unitTestsInvalidated(["D", "A"]), ["D", "A"], ["B", "C"]],
  ["no tests", unitTestsInvalidated([]), [], ["A", "B", "C", "D"]],
  ["all tests", unitTestsInvalidated(), ["A", "B", "C", "D"], []],
  ["another parse", regexParsed(summary), ["A", "B", "C", "D"], []],
])("%s: what has to run again", (_, action, waiting, withResult) => {
  const state = reduce(finished, action);
  expect(state.invalidatedTestKeys).toEqual(waiting);
  expect(Object.keys(state.testResults)).toEqual(withResult);
});

function modify(change: { description?: string; testString?: string }): UnknownAction {
  // The fixture's B has these same `fields`, so the reducer sees a difference only in what
  // `change` overrides.
  return unitTestModified({ key: "B", test: { ...fields, ...change } });
}

test("what is stale already stays the very same state", () => {
  const stale = reduce(finished, regexParsed(summary));
  // `toBe` compares references: Immer returns the same object only if nothing was written. The
  // reducer therefore has to skip assigning an equal key list or a fresh empty record, which would
  // otherwise count as a change.
  expect(reduce(stale, regexParsed(summary), unitTestsInvalidated(["A"]))).toBe(stale);
  const empty = createEmptyUnitTestsState();
  expect(reduce(empty, regexParsed(summary), unitTestingFinished())).toBe(empty);
});

test("a run moves its tests from waiting over running to results", () => {
  // Starting a run empties the whole waiting list, so C and D no longer wait although only A and B
  // run.
  const started = reduce(finished, unitTestsInvalidated(), unitTestingStarted(["A", "B"]));
  expect(started).toMatchObject({ runningTestKeys: ["A", "B"], invalidatedTestKeys: [] });
  const reports = [
    { key: "A", error: "no" },
    { key: "D", ...passed },
  ];
  // The report for D is stored although D was not among the started tests. Fields that A's report
  // omits become null.
  const halfway = reduce(started, unitTestingStatusChanged(reports));
  expect(halfway.runningTestKeys).toEqual(["B"]);
  expect(halfway.testResults).toEqual({
    A: { error: "no", comparison: null, steps: null, time: null },
    D: passed,
  });
  // The invalidation dropped the old results, so only A and D of four tests have one: 2 / 4 * 100
  // = 50. Once nothing runs, the progress is null whatever results exist.
  expect(selectUnitTestProgress(withTests(halfway))).toBe(50);
  expect(selectUnitTestProgress(withTests(reduce(halfway, unitTestingFinished())))).toBeNull();
});

test("tests are finished only while their results fit the pattern", () => {
  expect(selectUnitTestsFinished(withTests(finished, true))).toBe(true);
  expect(selectUnitTestsFinished(withTests(finished, false))).toBe(false);
  // Without tests, `every` would hold trivially, so the selector asks for at least one.
  expect(selectUnitTestsFinished(withTests(createEmptyUnitTestsState(), true))).toBe(false);
});

function withTests(unitTests: UnitTestsState, hasParsed = true): RootState {
  // An undefined state makes the reducer return its initial one; the action's type is arbitrary.
  const state = appReducer(undefined, { type: "start" });
  const parserState = { ...state.regexEditor.parserState, hasParsed };
  return { ...state, unitTests, regexEditor: { ...state.regexEditor, parserState } };
}

test("a new order of some tests leaves the hidden ones in place", () => {
  const [, b, , d] = tests;
  // D and B share out the second and fourth places in the order given: D takes B's place and B
  // takes D's, while A and C do not move.
  const state = reduce(finished, unitTestOrderChanged([d!, b!]));
  expect(state.tests.map(({ key }) => key)).toEqual(["A", "D", "C", "B"]);
});

test("removing a test removes all that is known of it", () => {
  const state = reduce(finished, unitTestOpened("B"), unitTestsInvalidated(["B"]));
  expect(state).toMatchObject({ expandedTestKeys: ["B"], highlightedTest: { key: "B" } });
  const removed = reduce(state, unitTestRemoved("B"));
  expect(removed).toMatchObject({
    expandedTestKeys: [],
    invalidatedTestKeys: [],
    highlightedTest: null,
  });
  expect(removed.testResults).not.toHaveProperty("B");
  // Removing an unknown key throws, unlike duplicating one, which does nothing.
  expect(() => reduce(removed, unitTestRemoved("B"))).toThrow('Unable to find test for key "B"');
});

test("duplicating copies under a new key, toggling opens and closes", () => {
  // Only "A" yields a copy, hence five tests and not six. The copy's random key is read back from
  // `focusTestKey`, which adding a test sets.
  const state = reduce(finished, unitTestDuplicated("A"), unitTestDuplicated("gone"));
  expect(state.tests).toHaveLength(5);
  expect(state.tests[4]).toEqual({ ...tests[0], key: state.focusTestKey });
  const toggled = reduce(finished, unitTestDetailsToggled("A"));
  expect(toggled.expandedTestKeys).toEqual(["A"]);
  expect(reduce(toggled, unitTestDetailsToggled("A")).expandedTestKeys).toEqual([]);
});
