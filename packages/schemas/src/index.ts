export * from "./backend/index.ts";
export { check } from "./check.ts";
export {
  CONTENT_VERSION,
  isNewerContent,
  markVersion,
  renewContent,
} from "./content-version.ts";
export { type CrashReport, crashReportSchema } from "./crash-report.ts";
export {
  type AccountAccess,
  type DesktopBootstrap,
  type DesktopUpdateState,
  type FileImportMetadata,
  IDLE_UPDATE,
  type SignInPhase,
  type TabRestoreState,
  type WorkspaceHandoff,
} from "./desktop-bootstrap.ts";
export {
  type DesktopDraftCheckpoint,
  type DesktopDraftMetadata,
  type DesktopFileSave,
  desktopDraftCheckpointSchema,
  desktopDraftMetadataProperties,
  desktopEditorUrlSchema,
  desktopFileSaveSchema,
  type RouteId,
  routeIdSchema,
} from "./desktop-draft.ts";
export type { DesktopRuntime, Subscribe } from "./desktop-runtime.ts";
export {
  type ActiveTabStatus,
  type DesktopTabEntry,
  type DesktopTabModel,
  type HistoryCommand,
  type PageAction,
  type ShellLayer,
  shellLayers,
  type TabCommand,
  type Theme,
  type WorkspaceAction,
  type WorkspaceStatus,
  workspaceStatusSchema,
} from "./desktop-tabs.ts";
export {
  type DesktopEditorContent,
  type DesktopWorkspace,
  desktopEditorContentSchema,
  desktopWorkspaceSchema,
  type RecoveryDetails,
} from "./desktop-workspace.ts";
export {
  type DraftTextChange,
  type DraftTextReference,
  draftTextChangeSchema,
  draftTextReferenceSchema,
} from "./draft-text.ts";
export type { EditorTexts } from "./editor-texts.ts";
export {
  editorPipelineLayerSchema,
  type PipelineLayer,
  pipelineLayerSchema,
  textPipelineSchema,
} from "./pipeline-layer.ts";
export { flavorSchema, type RegexData, regexParserOptionProperties, regexSchema } from "./regex.ts";
export {
  EMPTY_TEXTS,
  fromSavedTexts,
  pickEditorTexts,
  type SavedTexts,
  toSavedTexts,
} from "./saved-texts.ts";
export { type SessionUser, sessionUserSchema } from "./session-user.ts";
export { editorTestStringSchema, type TestString, testStringSchema } from "./test-string.ts";
export { editorUnitTestSchema, type UnitTest, unitTestSchema } from "./unit-test.ts";
export { type WorkspaceContent, workspaceContentSchema } from "./workspace-content.ts";
export {
  type LibraryDetails,
  type PermalinkDetails,
  type UserDetails,
  type WorkspaceSaveDestination,
  workspaceDetailsSchema,
  workspaceSaveDestinationSchema,
} from "./workspace-details.ts";
