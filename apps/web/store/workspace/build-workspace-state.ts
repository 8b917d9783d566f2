import {
  type DesktopWorkspace,
  pickEditorTexts,
  renewContent,
  type SavedWorkspace,
  type WorkspaceSaveDestination,
} from "@sievelab/schemas";
import type { EditorMode, LocatedEditor } from "@sievelab/shared";
import { type DefaultRegexConfig, normalizeRegexConfig } from "../../engines/index.ts";
import { createTextPipelineState, initialTextPipelineState } from "../pipeline/pipeline-state.ts";
import {
  createRegexEditorState,
  createTestString,
  type RegexEditorState,
  regexEditorStateFromWorkspace,
} from "../regex-editor/regex-editor-state.ts";
import { createEmptyUnitTestsState, createUnitTestsState } from "../unit-tests/unit-tests-slice.ts";
import type { LoadedWorkspace } from "./workspace-actions.ts";
import { selectWorkspaceBaseline } from "./workspace-baseline.ts";
import {
  applyPermalinkAccess,
  createWorkspaceState,
  readLibraryDetails,
  type WorkspaceState,
  withdrawAccountAccess,
} from "./workspace-state.ts";

/** An unsaved workspace, opened from the parameters of its address. */
interface UrlSource {
  kind: "url";
  /** The defaults of a pattern whose address does not say more. */
  settings: DefaultRegexConfig;
  searchParams: URLSearchParams;
}

/** A saved version that the backend gave. */
interface SavedSource {
  kind: "saved";
  data: SavedWorkspace;
  /** Stands in for a flavour that is not known here. */
  fallbackFlavor: string;
}

/** What the tab held when it was last shown, as the shell kept it. */
interface DraftSource {
  kind: "draft";
  data: DesktopWorkspace;
  destination: WorkspaceSaveDestination;
  isDirty: boolean;
  isSignedIn: boolean;
}

export type WorkspaceSource = UrlSource | SavedSource | DraftSource;

/**
 * Builds the state of a whole workspace. It starts clean, unless it is a draft with changes: what the
 * editors would make of its texts is made of them before, by `convertText`.
 */
export function buildWorkspaceState(
  { editorMode, identity }: Pick<LocatedEditor, "editorMode" | "identity">,
  source: WorkspaceSource,
  convertText = (text: string) => text,
): LoadedWorkspace {
  const read = readSource({ ...createWorkspaceState(editorMode), identity }, source);
  const loaded = convertTexts(read, convertText);
  loaded.workspace.saveBaseline ??= selectWorkspaceBaseline(loaded);
  return loaded;
}

function convertTexts(
  { workspace, regexEditor, unitTests, textPipeline }: LoadedWorkspace,
  convert: (text: string) => string,
): LoadedWorkspace {
  const testStrings = regexEditor.testStrings.map(({ value, ...testString }) => ({
    ...testString,
    value: value && convert(value),
  }));
  const tests = unitTests.tests.map((test) => ({
    ...test,
    testString: convert(test.testString),
    compareString: convert(test.compareString),
  }));
  return {
    workspace,
    regexEditor: { ...regexEditor, testStrings },
    unitTests: { ...unitTests, tests },
    textPipeline: { ...textPipeline, initialInput: convert(textPipeline.initialInput) },
  };
}

function readSource(workspace: WorkspaceState, source: WorkspaceSource): LoadedWorkspace {
  switch (source.kind) {
    case "url":
      return {
        workspace,
        regexEditor: readAddress(workspace.editorMode, source),
        unitTests: createEmptyUnitTestsState(),
        textPipeline: initialTextPipelineState,
      };
    case "saved":
      return readSavedWorkspace(workspace, source);
    case "draft":
      return readDraft(workspace, source);
  }
}

function readAddress(
  editorMode: EditorMode,
  { settings, searchParams }: UrlSource,
): RegexEditorState {
  const params = editorMode === "text-pipeline" ? new URLSearchParams() : searchParams;
  const first = (...names: string[]) =>
    names.map((name) => params.get(name)).find((value) => value !== null);
  // The default flags and delimiter belong to the default flavour; another one brings its own.
  const hasFlavor = params.has("flavor");
  return createRegexEditorState({
    configuration: normalizeRegexConfig(
      {
        flavor: first("flavor") ?? settings.defaultFlavor,
        flags: first("flags") ?? (hasFlavor ? undefined : settings.defaultFlags),
        delimiter: first("delimiter") ?? (hasFlavor ? undefined : settings.defaultDelimiter),
      },
      { fallbackFlavor: settings.defaultFlavor },
    ),
    regex: first("regex") ?? "",
    substString: first("subst", "substitution") ?? "",
    extractionString: first("extraction", "listSubst", "listSubstitution") ?? "",
    testStrings: [createTestString(first("testString"))],
  });
}

function readSavedWorkspace(
  workspace: WorkspaceState,
  { data: stored, fallbackFlavor }: SavedSource,
): LoadedWorkspace {
  const data = renewContent(stored) as SavedWorkspace;
  workspace.persistedEditorMode = data.preferredEditorMode;
  workspace.saveDestination = "cloud";
  applyPermalinkAccess(workspace, data);
  workspace.permalinkDetails.fragment = data.permalinkFragment;
  workspace.permalinkDetails.version = data.version;
  workspace.permalinkDetails.isLibraryEntry = data.isLibraryEntry;
  workspace.libraryDetails = readLibraryDetails(data);
  if (data.preferredEditorMode === "text-pipeline") {
    return {
      workspace,
      regexEditor: createRegexEditorState(),
      unitTests: createEmptyUnitTestsState(),
      textPipeline: createTextPipelineState(data.textPipeline, fallbackFlavor),
    };
  }
  return {
    workspace,
    regexEditor: regexEditorStateFromWorkspace(data, fallbackFlavor),
    unitTests: createUnitTestsState(data.unitTests),
    textPipeline: initialTextPipelineState,
  };
}

function readDraft(
  workspace: WorkspaceState,
  { data, destination, isDirty, isSignedIn }: DraftSource,
): LoadedWorkspace {
  workspace.persistedEditorMode = data.persistedEditorMode;
  workspace.saveDestination = destination;
  if ("permalink" in data) {
    // A code deletes for whoever has it, and another account may be signed in by now. The right one
    // gets it from the server again.
    const noCodes = { permalinkDeleteCode: null, permalinkVersionDeleteCode: null };
    workspace.permalinkDetails = { ...data.permalink, ...noCodes };
    workspace.userDetails = data.userDetails;
    workspace.libraryDetails = data.libraryDetails;
    if (!isSignedIn) withdrawAccountAccess(workspace);
  }
  if (isDirty && workspace.identity !== null) {
    workspace.saveBaseline = { key: workspace.identity, dirty: true };
  }
  const { testStrings, selectedTestStringKey } = data;
  return {
    workspace,
    regexEditor: createRegexEditorState({
      ...pickEditorTexts(data),
      configuration: normalizeRegexConfig(data),
      testStrings,
      selectedTestStringKey,
    }),
    unitTests: {
      ...createEmptyUnitTestsState(),
      tests: data.unitTests,
      invalidatedTestKeys: data.unitTests.map((test) => test.key),
    },
    textPipeline: createTextPipelineState(data.pipeline),
  };
}
