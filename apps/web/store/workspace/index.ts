export { buildWorkspaceState, type WorkspaceSource } from "./build-workspace-state.ts";
export { findReaders, isReadByOthers, type Readers } from "./readers.ts";
export { getSaveErrorMessage } from "./save-error.ts";
export { chooseSaveMode, type SaveMode, toAccess } from "./save-mode.ts";
export { describeSharedContent } from "./shared-content.ts";
export { type LoadedWorkspace, workspaceClosed, workspaceLoaded } from "./workspace-actions.ts";
export {
  hasEditorContent,
  selectWorkspaceBaseline,
  selectWorkspaceDirty,
} from "./workspace-baseline.ts";
export { selectWorkspaceContent } from "./workspace-content.ts";
export {
  permalinkChanged,
  workspaceDetached,
  workspaceEditorModeChanged,
  workspaceSavedToFile,
} from "./workspace-slice.ts";
export {
  createWorkspaceState,
  getWorkspaceTitle,
  type WorkspaceState,
} from "./workspace-state.ts";
