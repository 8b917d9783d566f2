import {
  type EditorTexts,
  EMPTY_TEXTS,
  type PipelineLayer,
  pickEditorTexts,
  type TestString,
  type UnitTest,
} from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import { shallowEqual } from "react-redux";
import { arraysEqualBy } from "../../page/index.ts";
import { createSelector } from "../create-selector.ts";
import { hasTestStringContent } from "../regex-editor/regex-editor-state.ts";
import type { LoadedWorkspace } from "./workspace-actions.ts";

/** The content of a regex workspace, to tell whether it has changed since it was saved. */
interface EditorSnapshot extends EditorContent {
  /** Null while there is no content: switching the mode of an empty workspace changes nothing. */
  editorMode: EditorMode | null;
  unitTests: UnitTest[];
}

/** The content of a text pipeline. */
interface PipelineSnapshot {
  initialInput: string;
  layers: PipelineLayer[];
}

/** Content at a point in time; `key` is the identity of the workspace it belongs to. */
export type WorkspaceBaseline = { key: string } & (
  | { editor: EditorSnapshot }
  | { pipeline: PipelineSnapshot }
  /** A restored draft with unsaved changes: dirty until its next save, whatever is undone. */
  | { dirty: true }
);

/** The fields of the regex editor that make up its content. */
interface EditorContent extends EditorTexts {
  testStrings: TestString[];
}

/** Tells whether a regex workspace holds anything that a user put there. */
export function hasEditorContent(
  { testStrings, ...editor }: EditorContent,
  unitTests: readonly UnitTest[],
): boolean {
  return (
    !shallowEqual(editor, { ...editor, ...EMPTY_TEXTS }) ||
    unitTests.length > 0 ||
    hasTestStringContent(testStrings)
  );
}

/** Takes down the content of a regex workspace. */
function toEditorSnapshot({
  editorMode,
  regexEditor,
  unitTests,
}: {
  editorMode: EditorMode;
  regexEditor: EditorContent;
  unitTests: UnitTest[];
}): EditorSnapshot {
  return {
    ...pickEditorContent(regexEditor),
    editorMode: hasEditorContent(regexEditor, unitTests) ? editorMode : null,
    unitTests,
  };
}

function pickEditorContent(editor: EditorContent): EditorContent {
  return { ...pickEditorTexts(editor), testStrings: editor.testStrings };
}

/** Compares two snapshots by what the user sees: keys don't count. */
function editorSnapshotsEqual(a: EditorSnapshot, b: EditorSnapshot): boolean {
  const { testStrings, unitTests, ...fields } = a;
  const { testStrings: otherTestStrings, unitTests: otherUnitTests, ...otherFields } = b;
  return (
    shallowEqual(fields, otherFields) &&
    arraysEqualBy(testStrings, otherTestStrings, testStringsEqual) &&
    arraysEqualBy(unitTests, otherUnitTests, unitTestsEqual)
  );
}

function testStringsEqual(a: TestString, b: TestString): boolean {
  return a.name === b.name && (a.value ?? "") === (b.value ?? "") && a.disabled === b.disabled;
}

function unitTestsEqual({ key: _, ...a }: UnitTest, { key: __, ...b }: UnitTest): boolean {
  return shallowEqual(a, b);
}

function layersEqual(a: PipelineLayer, b: PipelineLayer): boolean {
  const { key: _, settings, ...fields } = a;
  const { key: __, settings: otherSettings, ...otherFields } = b;
  return shallowEqual(fields, otherFields) && shallowEqual(settings, otherSettings);
}

// The same record as long as its members are: a parse or a run in between does not change it.
const selectEditorContent = createSelector(
  [(state: LoadedWorkspace) => state.regexEditor],
  pickEditorContent,
  { memoizeOptions: { resultEqualityCheck: shallowEqual } },
);

/** The present content under a key, that of the open workspace when none is given. */
export const selectWorkspaceBaseline = createSelector(
  [
    (state: LoadedWorkspace, key: string | null = state.workspace.identity) => key,
    (state: LoadedWorkspace) => state.workspace.editorMode,
    selectEditorContent,
    (state: LoadedWorkspace) => state.unitTests.tests,
    (state: LoadedWorkspace) => state.textPipeline.initialInput,
    (state: LoadedWorkspace) => state.textPipeline.layers,
  ],
  (key, editorMode, regexEditor, unitTests, initialInput, layers): WorkspaceBaseline | null => {
    if (key === null) return null;
    if (editorMode === "text-pipeline") {
      return { key, pipeline: { initialInput, layers } };
    }
    return { key, editor: toEditorSnapshot({ editorMode, regexEditor, unitTests }) };
  },
);

/** Tells whether the open workspace has changes that its last save or load does not have. */
export const selectWorkspaceDirty = createSelector(
  [
    (state: LoadedWorkspace) => selectWorkspaceBaseline(state),
    (state: LoadedWorkspace) => state.workspace.saveBaseline,
  ],
  (current, baseline): boolean =>
    current !== null &&
    baseline !== null &&
    current.key === baseline.key &&
    !baselinesEqual(current, baseline),
);

function baselinesEqual(a: WorkspaceBaseline, b: WorkspaceBaseline): boolean {
  if ("editor" in a && "editor" in b) return editorSnapshotsEqual(a.editor, b.editor);
  if ("pipeline" in a && "pipeline" in b) {
    return (
      a.pipeline.initialInput === b.pipeline.initialInput &&
      arraysEqualBy(a.pipeline.layers, b.pipeline.layers, layersEqual)
    );
  }
  return false;
}
