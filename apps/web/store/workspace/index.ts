export { buildWorkspaceState, type WorkspaceSource } from "./build-workspace-state.ts";
export { getSaveErrorMessage } from "./save-error.ts";
export type { SavedWorkspace } from "./saved-workspace.ts";
export { type LoadedWorkspace, workspaceClosed, workspaceLoaded } from "./workspace-actions.ts";
export {
  type EditorSnapshot,
  editorSnapshotsEqual,
  hasEditorContent,
  selectWorkspaceBaseline,
  selectWorkspaceDirty,
  toEditorSnapshot,
  type WorkspaceBaseline,
} from "./workspace-baseline.ts";
export { selectWorkspaceContent } from "./workspace-content.ts";
export {
  isCurrentPermalink,
  PERMALINK_ACCESS_LOST_STATUSES,
  type PermalinkChange,
  permalinkChanged,
  type SaveWorkspaceResult,
  workspaceEditorModeChanged,
  workspaceSavedToFile,
} from "./workspace-slice.ts";
export {
  applyPermalinkAccess,
  createWorkspaceState,
  getWorkspaceTitle,
  type WorkspaceState,
} from "./workspace-state.ts";
