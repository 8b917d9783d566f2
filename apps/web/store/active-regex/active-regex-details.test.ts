/*
 * Calls `getActiveRegexDetails` on states built with the app's reducer, without a page: match run
 * and pipeline texts are passed in as plain objects. One test covers the regex editor as source,
 * the other the input of pipeline layers before and after a run.
 */
import { expect, test } from "vitest";
import {
  createTextPipelineState,
  layerOperationDefaults,
  layerSucceeded,
  type PipelineTextPair,
  runRequested,
} from "../pipeline/index.ts";
import { appReducer } from "../root-state.ts";
import { getActiveRegexDetails } from "./active-regex-details.ts";

const matchRun = { status: "success", result: null, error: -47, steps: null, time: null } as const;
const noTexts: PipelineTextPair = { inputKey: null, outputKey: null, input: null, output: null };

const pattern = { regex: "a", flags: "g", delimiter: "/", flavor: "pcre2" } as const;
const template = layerOperationDefaults.regex[0]!;
const layers = ["one", "two"].map((key) => ({
  key,
  name: null,
  disabled: false,
  ...pattern,
  ...template,
}));
const state = {
  ...appReducer(undefined, { type: "start" }),
  textPipeline: createTextPipelineState({ initialInput: "in", layers }),
};

test("the regex editor's details come from the test string and its match run", () => {
  const source = { kind: "regex-editor", routeLoadId: 0 } as const;
  expect(getActiveRegexDetails(state, source, matchRun, noTexts)).toMatchObject({
    input: "",
    regexError: -47,
    isMatching: false,
    matchCount: 0,
    layerKey: null,
  });
  // The fresh state's load counter is 0, so a source taken at load 1 does not fit it and gives
  // null.
  expect(getActiveRegexDetails(state, { ...source, routeLoadId: 1 }, matchRun, noTexts)).toBeNull();
});

test("a later layer's input is known only while its text is loaded and current", () => {
  const getInput = (now: typeof state, layerKey: string, texts = noTexts) =>
    getActiveRegexDetails(now, { kind: "pipeline-layer", layerKey }, matchRun, texts)?.input;
  const metrics = { lines: 1, characters: 3 };
  const output = { outputKey: "k", outputMetrics: metrics, inputMetrics: metrics, effect: null };
  const progress = { revision: 0, layerKey: "one", time: 1, ...output };
  // Puts the state through a run in which layer "one" succeeds with its output under the key "k";
  // that output is the input of "two".
  const ran = [runRequested(), layerSucceeded(progress)].reduce(appReducer, state) as typeof state;
  const texts = { ...noTexts, inputKey: "k", input: "out" };
  expect(getInput(state, "one")).toBe("in");
  expect(getInput(state, "two", texts)).toBeNull();
  // The key of the loaded text is null here and not "k", so the input stays unknown.
  expect(getInput(ran, "two", noTexts)).toBeNull();
  expect(getInput(ran, "two", texts)).toBe("out");
});
