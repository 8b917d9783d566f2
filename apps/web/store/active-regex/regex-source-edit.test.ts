/*
 * Runs edits through Redux stores built from the app's own reducer and reads the outcome back from
 * their state. Each helper gives a store, a source in it and a pending edit bound to both; the
 * tests add edits, change the store in between and then write. They call the write themselves, so
 * no typing delay plays a part, and with painting stubbed only the timer behind the parsing mark
 * is left to wait for.
 */
import { setTimeout } from "node:timers/promises";
import { configureStore } from "@reduxjs/toolkit";
import { parseRegex } from "@sievelab/regex-parser";
import { expect, test, vi } from "vitest";
import { layerAdded, layerOperationDefaults, layerRemoved } from "../pipeline/index.ts";
import {
  additionalTestStringAdded,
  regexFlagsChanged,
  toRegexParseSummary,
} from "../regex-editor/index.ts";
import { appReducer } from "../root-state.ts";
import { workspaceClosed } from "../workspace/workspace-actions.ts";
import { selectRegexSource, selectRegexSourceData } from "./regex-source.ts";
import { createPendingEdit, writeRegexSourceEdit } from "./regex-source-edit.ts";

// Each frame is painted at once.
vi.stubGlobal("requestAnimationFrame", (paint: () => void) => paint());

function createStore() {
  return configureStore({ reducer: appReducer });
}

function openEditor() {
  const store = createStore();
  const source = selectRegexSource(store.getState(), "regex-editor")!;
  return { store, source, pending: createPendingEdit(store, source) };
}

/**
 * A pipeline has a source only while its selected layer is a regex one, so this relies on an added
 * layer becoming the selected one.
 */
function openPipeline() {
  const store = createStore();
  const pattern = { regex: "a", flags: "g", delimiter: "/", flavor: "pcre2" } as const;
  const layer = { name: null, disabled: false, ...pattern, ...layerOperationDefaults.regex[0]! };
  store.dispatch(layerAdded({ layer, afterLayerKey: null }));
  const source = selectRegexSource(store.getState(), "pipeline-layer")!;
  return { store, source, pending: createPendingEdit(store, source) };
}

/**
 * The options have to agree with the flavour and flags that the editor starts with, or the parse
 * would not be taken in along with its text.
 */
const parse = (regex: string) => {
  const options = { flavor: "pcre2", flags: "gm" } as const;
  return toRegexParseSummary(parseRegex(regex, options), options);
};

test("flags and delimiter of an edit outlive its flavour", () => {
  for (const { store, source } of [openEditor(), openPipeline()]) {
    const config = { flavor: "python", flags: "gi", delimiter: "'" } as const;
    writeRegexSourceEdit(store, source, config);
    expect(selectRegexSourceData(store.getState(), source)).toMatchObject(config);
    // Naming the present flavour again must not count as a switch, which would reset "gi" and the
    // quote delimiter.
    writeRegexSourceEdit(store, source, { flavor: "python", regex: "b" });
    expect(selectRegexSourceData(store.getState(), source)).toEqual({ ...config, regex: "b" });
  }
});

test("a pattern and its parse are never seen apart", async () => {
  const { store, source, pending } = openEditor();
  // A parse in the edit also queues the parsing mark, first for a frame and then for a timer.
  pending.add({ regex: "a+", regexResult: parse("a+") });
  // Others hear of it once the letter is painted.
  await setTimeout(1);
  expect(store.getState().regexEditor).toMatchObject({
    regex: "",
    parserState: { isParsing: true },
  });
  // Subscribing after the mark leaves just the states of the write to check. A separate action for
  // the text would show "a+" here without its result.
  store.subscribe(() => {
    const { regex, parserState } = store.getState().regexEditor;
    expect(parserState.result?.regex).toBe(regex);
  });
  pending.write();
  expect(selectRegexSourceData(store.getState(), source)?.regex).toBe("a+");
  expect(store.getState().regexEditor.parserState.hasParsed).toBe(true);
});

test("edits are written together, the later value of a field winning", () => {
  const { store, pending } = openEditor();
  pending.add({ substitution: "1", input: { value: "old" } });
  pending.add({ extraction: "e", input: { value: "new" } });
  // The merged edit is now substitution "2", extraction "e" and input "new".
  pending.add({ substitution: "2" });
  expect(store.getState().regexEditor.substString).toBe("");
  pending.write();
  const { regexEditor } = store.getState();
  expect(regexEditor).toMatchObject({ substString: "2", extractionString: "e" });
  expect(regexEditor.testStrings[0]?.value).toBe("new");
  // Nothing is waiting any more, so no action is sent and the state stays the very same object.
  pending.write();
  expect(store.getState().regexEditor).toBe(regexEditor);
});

test("typing stays in the test string into which it went", () => {
  const { store, pending } = openEditor();
  pending.add({ input: { value: "first" } });
  store.dispatch(additionalTestStringAdded());
  // The first text took the key of the string selected at that time. This one gets another key, so
  // "first" is written before "second" starts to wait.
  pending.add({ input: { value: "second" } });
  pending.write();
  const values = store.getState().regexEditor.testStrings.map(({ value }) => value);
  expect(values).toEqual(["first", "second"]);
});

test("typing is dropped when its workspace or layer has gone", () => {
  const editor = openEditor();
  editor.pending.add({ regex: "late" });
  editor.store.dispatch(workspaceClosed());
  const closed = editor.store.getState();
  editor.pending.write();
  // False tells the caller that there is nothing to write later.
  expect(editor.pending.add({ regex: "later" })).toBe(false);
  expect(editor.store.getState()).toBe(closed);
  expect(selectRegexSourceData(closed, editor.source)).toBeNull();

  const pipeline = openPipeline();
  pipeline.pending.add({ regex: "late" });
  pipeline.store.dispatch(layerRemoved(pipeline.store.getState().textPipeline.selectedLayerKey!));
  const removed = pipeline.store.getState();
  // The layer's key is no longer found, so the edit is dropped before any action is sent.
  pipeline.pending.write();
  expect(pipeline.store.getState()).toBe(removed);
  expect(selectRegexSource(removed, "pipeline-layer")).toBeNull();
});

test("a parse under flags that have changed meanwhile writes the text alone", () => {
  const { store, pending } = openEditor();
  pending.add({ regex: "a", regexResult: parse("a") });
  // The waiting parse was made under "gm", so its result no longer fits the editor, while the text
  // "a" still does.
  store.dispatch(regexFlagsChanged("g"));
  pending.write();
  expect(store.getState().regexEditor).toMatchObject({
    regex: "a",
    flags: "g",
    parserState: { result: null, hasParsed: false },
  });
});
