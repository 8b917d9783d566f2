import { createSelectorCreator, lruMemoize } from "@reduxjs/toolkit";
import {
  type DesktopDraftCheckpoint,
  type DesktopEditorContent,
  type DesktopWorkspace,
  pickEditorTexts,
  type RecoveryDetails,
} from "@sievelab/schemas";
import {
  getWorkspaceTitle,
  type RootState,
  shallowEqual,
  type WorkspaceState,
} from "../store/index.ts";

/**
 * Makes selectors of records that stay the same object for as long as their members do: whether a
 * draft must be sent is told by nothing else. Two results are kept, since a file's content is asked
 * for with the mode that it was saved in and with the present one.
 */
const createRecordSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { maxSize: 2, resultEqualityCheck: shallowEqual },
  argsMemoize: lruMemoize,
  argsMemoizeOptions: { maxSize: 2 },
});

const selectPipelineContent = createRecordSelector(
  [({ textPipeline }: RootState) => textPipeline],
  ({ initialInput, selectedLayerKey, layers }) => ({ initialInput, selectedLayerKey, layers }),
);

const selectDraftContent = createRecordSelector(
  [
    ({ regexEditor }: RootState) => regexEditor,
    ({ unitTests }: RootState) => unitTests.tests,
    selectPipelineContent,
  ],
  (editor, unitTests, pipeline): Omit<DesktopEditorContent, "persistedEditorMode"> => ({
    ...pickEditorTexts(editor),
    testStrings: editor.testStrings,
    selectedTestStringKey: editor.selectedTestStringKey,
    unitTests,
    pipeline,
  }),
);

/** What a workspace file holds: the content and the mode in which it opens. */
export const selectFileContent = createRecordSelector(
  [selectDraftContent, ({ workspace }: RootState, editorMode = workspace.editorMode) => editorMode],
  (content, persistedEditorMode): DesktopEditorContent => ({ ...content, persistedEditorMode }),
);

/** What a restored draft needs to stay the saved workspace that it was. */
export const selectRecoveryDetails = createRecordSelector(
  [({ workspace }: RootState) => workspace],
  (workspace): RecoveryDetails => ({
    persistedEditorMode: workspace.persistedEditorMode,
    permalink: workspace.permalinkDetails,
    userDetails: workspace.userDetails,
    libraryDetails: workspace.libraryDetails,
  }),
);

const selectRecoverableContent = createRecordSelector(
  [selectDraftContent, selectRecoveryDetails],
  (content, details) => ({ ...content, ...details }),
);

/** The workspace as a draft keeps it. One of a file has its saved form on disk, and no more to it. */
export function selectCheckpointWorkspace(state: RootState): DesktopWorkspace {
  const { saveDestination, persistedEditorMode } = state.workspace;
  return saveDestination === "file"
    ? selectFileContent(state, persistedEditorMode)
    : selectRecoverableContent(state);
}

/** Another object whenever a draft must be sent. */
export const selectDraftSource = createRecordSelector(
  [
    selectCheckpointWorkspace,
    ({ workspace }: RootState) => workspace.saveBaseline,
    ({ workspace }: RootState) => workspace.saveDestination,
    ({ regexEditor }: RootState) => regexEditor.routeLoadId,
    ({ view }: RootState) => view.leftSidebar,
    ({ view }: RootState) => view.rightSidebar,
  ],
  (workspace, saveBaseline, saveDestination, routeLoadId, leftSidebar, rightSidebar) => ({
    workspace,
    saveBaseline,
    saveDestination,
    routeLoadId,
    leftSidebar,
    rightSidebar,
  }),
);

/** What the tab strip and the drafts know a tab by. */
export function describeTab(
  pageId: DesktopDraftCheckpoint["pageId"],
  workspace: WorkspaceState | null,
): Pick<DesktopDraftCheckpoint, "pageId" | "destination" | "workspaceTitle"> {
  const destination = workspace?.saveDestination ?? null;
  const workspaceTitle = workspace && destination === "cloud" ? getWorkspaceTitle(workspace) : null;
  return { pageId, destination, ...(workspaceTitle !== null && { workspaceTitle }) };
}
