/*
 * Checks the text pipeline's state by folding actions through its reducer and reading the outcome
 * directly or through the selectors. Nearly all tests branch off from two shared states: `fresh`,
 * in which nothing has run, and `done`, in which all three layers have succeeded. No engine runs
 * here; the tests themselves send the reports that a run would send, each with the revision of the
 * input that it belongs to. Revisions decide whether a report still counts, and the order of the
 * layers decides what an edit makes stale.
 */
import type { UnknownAction } from "@reduxjs/toolkit";
import { parseRegex } from "@sievelab/regex-parser";
import type { PipelineLayer } from "@sievelab/schemas";
import { describe, expect, test } from "vitest";
import { selectedRegexTokenChanged } from "../active-regex/regex-source.ts";
import { toRegexParseSummary } from "../regex-editor/regex-parse-summary.ts";
import { appReducer } from "../root-state.ts";
import { layerOperationDefaults } from "./pipeline-layers.ts";
import { pipelineOutputs, prunePipelineOutputs } from "./pipeline-outputs.ts";
import {
  selectLayerIO,
  selectPipelineProgress,
  selectPipelineRunnable,
  selectPipelineSummary,
  selectRunnableLayerCount,
} from "./pipeline-selectors.ts";
import {
  executionCancelled,
  initialInputChanged,
  layerAdded,
  layerDataFailed,
  layerDisabledChanged,
  layerEditsPublished,
  layerFailed,
  layerParsingStarted,
  layerRemoved,
  layerRenamed,
  layerSelected,
  layerSettingsChanged,
  layerSkipped,
  layerStarted,
  layerSucceeded,
  layersReordered,
  pipelineLayersReplaced,
  runCompleted,
  runRequested,
  runStarted,
  textPipelineReducer,
} from "./pipeline-slice.ts";
import { createTextPipelineState, type TextPipelineState } from "./pipeline-state.ts";

/**
 * Applies the actions from left to right. Where nothing changes, the very same object comes back,
 * which the tests with `toBe` rely on.
 */
function reduce(state: TextPipelineState, ...actions: UnknownAction[]): TextPipelineState {
  return actions.reduce(textPipelineReducer, state);
}

/**
 * Reads the statuses in the order of the layers, not of the result keys, so a reordered pipeline
 * shows its new order.
 */
const statuses = (state: TextPipelineState) =>
  state.layers.map(({ key }) => state.results[key]?.status).join(" ");
/**
 * Selectors need a root state, so the other slices are filled in with their initial values.
 */
const withPipeline = (textPipeline: TextPipelineState) => ({
  ...appReducer(undefined, { type: "start" }),
  textPipeline,
});

const common = { name: null, disabled: false };
const pattern = { regex: "a", flags: "g", delimiter: "/", flavor: "pcre2" } as const;
const [replaceLayer, , filterLayer] = layerOperationDefaults.regex;
/**
 * A replacement, a line trimmer and a line filter, in this order. The first spells out its
 * operation and settings after the spread because the template's type covers all regex operations;
 * its text "x" differs from the default, so a lost text would show.
 */
const layers: PipelineLayer[] = [
  {
    key: "R",
    ...common,
    ...pattern,
    ...replaceLayer!,
    operation: "replace",
    settings: {},
    substitution: "x",
  },
  { key: "T", ...common, ...layerOperationDefaults.text[0]! },
  { key: "F", ...common, ...pattern, ...filterLayer! },
];

const fresh = createTextPipelineState({ initialInput: "in", layers, selectedLayerKey: "R" });

const metrics = { lines: 1, characters: 1 };
/**
 * The output key is the layer's own key unless a test wants two layers to share an output.
 * Revision 0 is that of `fresh`, before any edit.
 */
const succeed = (layerKey: string, outputKey = layerKey) =>
  layerSucceeded({
    revision: 0,
    layerKey,
    outputKey,
    outputMetrics: metrics,
    effect: null,
    inputMetrics: metrics,
    time: 2,
  });
/**
 * A request queues the run, and the start names how many layers can run; 3 lets the whole pipeline
 * take part.
 */
const start = [runRequested(), runStarted({ revision: 0, runnableLayerCount: 3 })];

/** All three layers have run. */
const done = reduce(
  fresh,
  ...start,
  ...["R", "T", "F"].map((key) => succeed(key)),
  runCompleted({ revision: 0, isComplete: true }),
);

// An edit makes its own layer stale and all layers after it, as their input may differ; those
// before it keep their success. Moving F before T, for example, leaves R alone and resets the
// other two.
describe("what goes stale", () => {
  test.each<[string, UnknownAction, string]>([
    ["the input", initialInputChanged("other"), "not-run not-run not-run"],
    [
      "another setting",
      layerSettingsChanged({ layerKey: "F", settings: { mode: "remove" } }),
      "success success not-run",
    ],
    [
      "another operation",
      layerSettingsChanged({ layerKey: "T", operation: "sort-lines" }),
      "success not-run not-run",
    ],
    [
      "a disabled layer",
      layerDisabledChanged({ layerKey: "T", disabled: true }),
      "success not-run not-run",
    ],
    [
      "another pattern",
      layerEditsPublished({ layerKey: "F", regex: "b" }),
      "success success not-run",
    ],
    [
      "another replacement",
      layerEditsPublished({ layerKey: "R", substitution: "" }),
      "not-run not-run not-run",
    ],
    ["a removed layer", layerRemoved("T"), "success not-run"],
    [
      "the last layer moved to the second place",
      layersReordered(["R", "F", "T"]),
      "success not-run not-run",
    ],
    [
      "a layer added in between",
      layerAdded({ layer: { ...common, ...layerOperationDefaults.text[1]! }, afterLayerKey: "R" }),
      "success not-run not-run not-run",
    ],
    ["other layers under the same keys", pipelineLayersReplaced(layers), "not-run not-run not-run"],
  ])("%s", (_, action, expected) => {
    // Guards the starting point: `done` is shared by all rows, so a row that changed it would
    // spoil the next ones.
    expect(statuses(done)).toBe("success success success");
    const state = reduce(done, action);
    expect(statuses(state)).toBe(expected);
    // The raised revision, from 0 to 1, is what lets the reducer tell late reports of the old run
    // from those of a new one.
    expect(state).toMatchObject({
      status: "not-run",
      executionInputRevision: 1,
      executionRevision: null,
    });
  });

  test.each<[string, UnknownAction]>([
    ["the same input", initialInputChanged("in")],
    ["the same settings", layerSettingsChanged({ layerKey: "F", settings: { mode: "keep" } })],
    [
      "an operation of the other type",
      layerSettingsChanged({ layerKey: "T", operation: "extract" }),
    ],
    ["the same order", layersReordered(["R", "T", "F"])],
    ["an order that has lost a layer", layersReordered(["F", "R"])],
    ["a layer that is not there", layerRemoved("gone")],
    ["selecting what is not there", layerSelected("gone")],
    ["a name of 121 characters", layerRenamed({ layerKey: "R", name: "n".repeat(121) })],
    ["a pattern for a text layer", layerEditsPublished({ layerKey: "T", regex: "b" })],
    [
      "progress of an overtaken run",
      layerStarted({ revision: 0, layerKey: "R", inputMetrics: metrics }),
    ],
  ])("%s changes nothing", (_, action) => {
    // Asks for the same object, not just an equal one: with a new object, memoized selectors would
    // compute again and subscribers would see a change.
    expect(reduce(done, action)).toBe(done);
  });
});

test("a stale layer keeps its output until it runs again, a replaced one does not", () => {
  // Changing the input alters the statuses but not the keys, so the older output can still be
  // found.
  expect(reduce(done, initialInputChanged("other")).results.R?.outputKey).toBe("R");
  // The new layers have the same keys as the old ones, so a matching key alone must not carry an
  // output over.
  expect(reduce(done, pipelineLayersReplaced(layers)).results.R?.outputKey).toBeNull();
});

test("a run that an edit overtook reports to nobody", () => {
  // The first request belongs to revision 0, the changed input raises it to 1, and the second
  // request queues a run for 1.
  const edited = reduce(fresh, runRequested(), initialInputChanged("other"), runRequested());
  expect(reduce(edited, runStarted({ revision: 0, runnableLayerCount: 3 }))).toBe(edited);
  expect(reduce(edited, succeed("R"), runCompleted({ revision: 0, isComplete: true }))).toBe(
    edited,
  );
  expect(edited).toMatchObject({ status: "queued", executionRevision: 1 });
});

test("a run passes over disabled layers, stops at a failure and can be cancelled", () => {
  // With a count of 2 only R and T are queued; F lies beyond it and stays as it was.
  const running = reduce(fresh, runRequested(), runStarted({ revision: 0, runnableLayerCount: 2 }));
  expect(statuses(running)).toBe("queued queued not-run");
  const skipped = reduce(
    running,
    layerSkipped({ revision: 0, layerKey: "R", outputKey: "in", metrics }),
    layerStarted({ revision: 0, layerKey: "T", inputMetrics: metrics }),
  );
  expect(statuses(skipped)).toBe("disabled running not-run");
  // A layer that was passed over counts as completed, so one of three gives about 33.3 percent
  // while T is still running.
  expect(selectPipelineProgress(withPipeline(skipped))).toBeCloseTo(100 / 3);
  const cancelled = reduce(skipped, executionCancelled());
  expect(cancelled.status).toBe("cancelled");
  // Cancelling takes back what was queued or running, but keeps what had already been settled.
  expect(statuses(cancelled)).toBe("disabled not-run not-run");

  const failure = { type: "text-error", message: "m" } as const;
  // Branches off from the running state again, not from the cancelled one. The failure also ends
  // the run, and F is blocked although it was never queued.
  const failed = reduce(skipped, layerFailed({ revision: 0, layerKey: "T", failure }));
  expect(failed).toMatchObject({ status: "error", executionRevision: null });
  expect(statuses(failed)).toBe("disabled error blocked");
});

test("lost data fails the first layer that counts on it; a stale one only forgets it", () => {
  // R and T name the same output, so a single lost key concerns two layers, while F has an output
  // of its own.
  const shared = reduce(fresh, ...start, succeed("R", "same"), succeed("T", "same"), succeed("F"));
  const lost = layerDataFailed({ outputKeys: ["same"], message: "gone" });
  // Only R gets the error, being the first to name the lost output; T and F are blocked behind it,
  // even though F's own data is still there.
  expect(statuses(reduce(shared, lost))).toBe("error blocked blocked");
  // After the edit no result counts as current, so there is nothing to fail: the two lost keys are
  // cleared and F keeps its own.
  const stale = reduce(shared, initialInputChanged("other"), lost);
  expect(stale.status).toBe("not-run");
  expect(stale.results).toMatchObject({
    R: { outputKey: null },
    T: { outputKey: null },
    F: { outputKey: "F" },
  });
});

test("a replacement text survives the switch to extract, and to filtering and back", () => {
  const switchTo = (operation: "replace" | "extract" | "filter-lines") =>
    layerSettingsChanged({ layerKey: "R", operation });
  const extract = reduce(fresh, switchTo("extract"));
  expect(extract.layers[0]).toEqual({ ...layers[0], operation: "extract" });
  const filter = reduce(extract, switchTo("filter-lines"));
  // The filter takes the pattern fields from the layer and its settings from the defaults, so
  // apart from the key it equals the third layer.
  expect(filter.layers[0]).toEqual({ ...layers[2], key: "R" });
  // The filter itself holds no replacement text, so "x" has to come from the layer's former
  // states.
  expect(reduce(filter, switchTo("replace")).layers[0]).toMatchObject({ substitution: "x" });
});

test("the neighbour of a removed layer takes over the selection", () => {
  const select = (...actions: UnknownAction[]) => reduce(fresh, ...actions).selectedLayerKey;
  // The layer that moves up takes the selection; for the last layer it is the one before it, and
  // with no layers left there is none.
  expect(select(layerRemoved("R"))).toBe("T");
  expect(select(layerSelected("F"), layerRemoved("F"))).toBe("T");
  expect(select(layerRemoved("R"), layerRemoved("T"), layerRemoved("F"))).toBeNull();
  expect(select(layerSelected("F"), layerRemoved("R"))).toBe("F");
});

describe("edits of a regex layer", () => {
  // Uses the flavour and flags of layer R, so the pattern text alone decides whether a parse fits
  // the layer.
  const parse = (regex: string) => {
    const options = { flavor: "pcre2", flags: "g" } as const;
    return toRegexParseSummary(parseRegex(regex, options), options);
  };
  const token = selectedRegexTokenChanged({
    regexSource: { kind: "pipeline-layer", layerKey: "R" },
    tokenId: 4,
  });
  const edit = (edits: Omit<Parameters<typeof layerEditsPublished>[0], "layerKey">) =>
    layerEditsPublished({ layerKey: "R", ...edits });

  test("another flavour brings its own delimiter, and lets go of the token", () => {
    const selected = reduce(fresh, token);
    expect(selected.selectedRegexTokenId).toBe(4);
    const state = reduce(selected, edit({ flavor: "python" }));
    // The edit names no delimiter, so the one that belongs to the new flavour comes in, while the
    // flag stays valid.
    expect(state.layers[0]).toMatchObject({ flavor: "python", flags: "g", delimiter: '"' });
    expect(state.selectedRegexTokenId).toBeNull();
  });

  test("only a parse of the present pattern validates it", () => {
    // Pattern and parse arrive in one edit: the pattern must be written first, or the parse would
    // be compared with the old "a" and dropped.
    const valid = reduce(fresh, edit({ regex: "(", regexResult: parse("(") }));
    expect(valid.validation.R).toMatchObject({ hasParsed: true, hasRegexError: true });
    // By the time the parse of "a" arrives the pattern is "ab", so the layer still waits for a
    // fitting one.
    const late = reduce(valid, edit({ regex: "ab" }), edit({ regexResult: parse("a") }));
    expect(late.validation.R).toMatchObject({ hasParsed: false, hasRegexError: false });
    expect(reduce(valid, layerParsingStarted("R")).validation.R?.hasParsed).toBe(false);
  });

  test("a replacement's error counts for the pattern that it was parsed against", () => {
    // The layer's pattern is "a", so an error found against "a" counts and one found against "b"
    // does not.
    const withError = (regex: string) =>
      reduce(fresh, edit({ substitutionValidation: { regex: parse(regex), hasError: true } }));
    expect(withError("a").validation.R?.hasSubstitutionError).toBe(true);
    expect(withError("b").validation.R?.hasSubstitutionError).toBe(false);
    // The error was about the former text, so it must go as soon as another one is typed.
    expect(reduce(withError("a"), edit({ substitution: "y" })).validation.R).toMatchObject({
      hasSubstitutionError: false,
    });
  });
});

test("a layer with an issue ends what can run", () => {
  // The empty pattern is at index 2, which is also the number of layers that can run before it.
  const state = withPipeline(reduce(fresh, layerEditsPublished({ layerKey: "F", regex: "" })));
  expect(selectRunnableLayerCount(state)).toBe(2);
  expect(selectPipelineRunnable(state)).toBe(false);
  expect(selectPipelineSummary(state).layerIssues).toEqual(["missing-regex"]);
  const disabled = layerDisabledChanged({ layerKey: "F", disabled: true });
  // The pattern is still empty, but a disabled layer has no issue, so it no longer stands in the
  // way. The state is a root state here, hence the whole app's reducer.
  expect(selectPipelineRunnable(appReducer(state, disabled))).toBe(true);
  // In a pipeline without layers the runnable count equals the length, 0 and 0, so the separate
  // length check has to refuse it.
  expect(selectPipelineRunnable(appReducer(undefined, { type: "start" }))).toBe(false);
});

test("a layer's input is the output before it", () => {
  // Leaves R successful and makes T and F stale, with their former output keys still in place.
  const state = withPipeline(reduce(done, layerDisabledChanged({ layerKey: "T", disabled: true })));
  expect(selectLayerIO(state, "R")).toMatchObject({ inputKey: null, isInputCurrent: true });
  expect(selectLayerIO(state, "T")).toMatchObject({
    inputKey: "R",
    isInputCurrent: true,
    isOutputCurrent: false,
  });
  // The key of T's older output is still given as the input, and the flag tells that it is out of
  // date.
  expect(selectLayerIO(state, "F")).toMatchObject({ inputKey: "T", isInputCurrent: false });
  expect(selectLayerIO(state, "gone")).toBeNull();
});

test("outputs that no result names are let go", () => {
  // The map is shared by the whole module. Pruning only deletes: T is named by a result but has no
  // entry, and gets none.
  for (const key of ["R", "old", "F"]) pipelineOutputs.set(key, "");
  prunePipelineOutputs(done.results);
  expect([...pipelineOutputs.keys()]).toEqual(["R", "F"]);
});

test("a loaded pipeline has valid patterns, keys for all layers and no lost selection", () => {
  // Differs from a sound state in three ways: the layer has no key, its flags hold a "Q" that does
  // not survive loading, and the selection points nowhere.
  const saved = {
    initialInput: "in",
    layers: [{ ...common, ...pattern, ...filterLayer!, flags: "gQ" }],
    selectedLayerKey: "gone",
  };
  const state = createTextPipelineState(saved);
  const [layer] = state.layers;
  expect(layer).toMatchObject({ key: expect.any(String), flags: "g" });
  // Results must be filed under the generated key, or the layer would have no result to be found
  // by.
  expect(Object.keys(state.results)).toEqual([layer?.key]);
  expect(state.selectedLayerKey).toBeNull();
});

test("a layer that goes to another flavour or operation and back does what it did", () => {
  const edit = (change: object) => layerEditsPublished({ layerKey: "R", ...change });
  // JavaScript has neither the "x" flag nor the "~" delimiter, so both can only come back if the
  // pattern is remembered as it was written.
  const pattern = { regex: "\\d # digits", flags: "gx", delimiter: "~", flavor: "pcre2" } as const;
  const before = reduce(fresh, edit(pattern));
  const flavors = [edit({ flavor: "javascript" }), edit({ flavor: "pcre2" })];
  expect(reduce(before, ...flavors).layers[0]).toEqual(before.layers[0]);

  const changeTo = (operation: "limit-lines" | "sort-lines") =>
    layerSettingsChanged({ layerKey: "T", operation });
  // Both values differ from the defaults, "first" and 10, so a return to the defaults would show.
  const settings = { from: "last", count: 500 } as const;
  const limited = reduce(
    before,
    changeTo("limit-lines"),
    layerSettingsChanged({ layerKey: "T", settings }),
    changeTo("sort-lines"),
    changeTo("limit-lines"),
  );
  expect(limited.layers[1]).toMatchObject({ operation: "limit-lines", settings });
});
