/*
 * Checks when a workspace counts as changed: states are loaded from an address, real actions are
 * reduced over them, and selectWorkspaceDirty compares the result with the baseline taken on
 * loading. Further tests cover keys, restored drafts and the memoized baseline.
 */
import type { UnknownAction } from "@reduxjs/toolkit";
import { expect, test } from "vitest";
import {
  initialInputChanged,
  layerAdded,
  layerOperationDefaults,
  layerSelected,
} from "../pipeline/index.ts";
import {
  regexParsingStarted,
  regexStringChanged,
  substStringChanged,
  testStringChanged,
  testStringDisabledChanged,
  testStringRenamed,
} from "../regex-editor/index.ts";
import { appReducer, type RootState } from "../root-state.ts";
import { unitTestAdded, unitTestsInvalidated } from "../unit-tests/unit-tests-slice.ts";
import { buildWorkspaceState } from "./build-workspace-state.ts";
import { workspaceLoaded } from "./workspace-actions.ts";
import { selectWorkspaceBaseline, selectWorkspaceDirty } from "./workspace-baseline.ts";
import { workspaceEditorModeChanged, workspaceSavedToFile } from "./workspace-slice.ts";

/**
 * Shared by all loads here, since baselines with different keys are never compared and would read
 * as clean.
 */
const identity = "unsaved:regex:";

function load(editorMode: "match" | "text-pipeline", search = ""): RootState {
  const settings = { defaultFlavor: "pcre2", defaultFlags: "gm", defaultDelimiter: "/" } as const;
  const source = { kind: "url", settings, searchParams: new URLSearchParams(search) } as const;
  return appReducer(
    undefined,
    workspaceLoaded(buildWorkspaceState({ editorMode, identity }, source)),
  );
}

function reduce(state: RootState, ...actions: UnknownAction[]): RootState {
  return actions.reduce(appReducer, state);
}

/**
 * These states are shared by the tests below; each reduction gives a new state and leaves them as
 * they are.
 */
const empty = load("match");
const written = load("match", "regex=a&testString=t");
const pipeline = load("text-pipeline");
const testStringKey = written.regexEditor.selectedTestStringKey;

// Content is compared, not history: "a" to "ab" and back to "a" is clean again. A test string that
// was never written equals an empty one. The mode counts only beside content, because the snapshot
// of an empty workspace holds null in its place.
test.each<[string, RootState, UnknownAction[], boolean]>([
  ["typing", written, [regexStringChanged("ab")], true],
  ["typing and deleting it", written, [regexStringChanged("ab"), regexStringChanged("a")], false],
  ["a substitution", written, [substStringChanged("$1")], true],
  ["clearing a test string never written", empty, [testStringChanged({ value: "" })], false],
  ["a test string's name", written, [testStringRenamed({ testStringKey, name: "n" })], true],
  [
    "a disabled test string",
    written,
    [testStringDisabledChanged({ testStringKey, disabled: true })],
    true,
  ],
  ["a unit test", empty, [unitTestAdded()], true],
  ["another mode with content", written, [workspaceEditorModeChanged("substitution")], true],
  ["another mode without content", empty, [workspaceEditorModeChanged("substitution")], false],
  ["a pipeline's input", pipeline, [initialInputChanged("in")], true],
  [
    "a pipeline's layer",
    pipeline,
    [
      layerAdded({
        layer: { name: null, disabled: false, ...layerOperationDefaults.text[0]! },
        afterLayerKey: null,
      }),
    ],
    true,
  ],
])("%s makes a workspace dirty: %$", (_, state, actions, isDirty) => {
  // Makes sure that a true below comes from the actions and not from the load.
  expect(selectWorkspaceDirty(state)).toBe(false);
  expect(selectWorkspaceDirty(reduce(state, ...actions))).toBe(isDirty);
});

test("keys are no content", () => {
  const other = load("match", "regex=a&testString=t");
  expect(other.regexEditor.testStrings[0]?.key).not.toBe(testStringKey);
  // Sets the second load against the baseline of the first: same identity and texts, but another
  // test string key.
  expect(selectWorkspaceDirty({ ...other, workspace: written.workspace })).toBe(false);
});

test("a restored dirty draft stays dirty until it is saved", () => {
  // This mark holds no content to compare with, so no undoing can make the workspace clean.
  const workspace = { ...written.workspace, saveBaseline: { key: identity, dirty: true } as const };
  const restored = { ...written, workspace };
  expect(selectWorkspaceDirty(restored)).toBe(true);
  // The selector reads the present content and not the stored mark, so saving replaces the mark
  // with a real snapshot. From then on edits are compared as usual.
  const baseline = selectWorkspaceBaseline(restored)!;
  const saved = reduce(restored, workspaceSavedToFile({ baseline, editorMode: "match" }));
  expect(selectWorkspaceDirty(saved)).toBe(false);
  expect(selectWorkspaceDirty(reduce(saved, regexStringChanged("later")))).toBe(true);
});

test("what is no content leaves the very same baseline", () => {
  const baseline = selectWorkspaceBaseline(written);
  const busy = reduce(written, regexParsingStarted(), unitTestsInvalidated(), layerSelected(null));
  // Without this, the next line would prove nothing: an unchanged state gives the same baseline
  // anyway.
  expect(busy).not.toBe(written);
  // Asks for the same object, not an equal one, so selectors that build on the baseline need not
  // run again after a parse.
  expect(selectWorkspaceBaseline(busy)).toBe(baseline);
});
