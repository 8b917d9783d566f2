export { EDITOR_MODES, type EditorMode } from "./editor-mode.ts";
export {
  createEditorPath,
  type EditorLocation,
  type EditorPathParts,
  type EditorPermalink,
  type EditorRouteModeSegment,
  getEditorPathSegments,
  isEditorRouteModeSegment,
  LIST_SUBSTITUTION_ROUTE,
  type PermalinkVersion,
  PIPELINE_ROUTE_ALIASES,
  parseEditorPath,
  parseEditorPermalink,
  REDIRECT_MODE_SUFFIXES,
  stripEmbedPrefix,
} from "./editor-path.ts";
export { normalizeReturnPath } from "./return-path.ts";
export {
  createWorkspaceIdentity,
  type LocatedEditor,
  resolveEditorLocation,
  withoutDialogParams,
} from "./workspace-identity.ts";
