import { getEditorUrl } from "@sievelab/shared";
import * as v from "valibot";
import {
  desktopEditorContentSchema,
  desktopWorkspaceSchema,
  recoveryDetailsSchema,
} from "./desktop-workspace.ts";
import { finiteNumberSchema } from "./numbers.ts";
import { workspaceSaveDestinationSchema } from "./workspace-details.ts";

/** The kinds of page that a tab can show. */
export const routeIdSchema = v.picklist(["regex", "text-pipeline", "library", "account", "quiz"]);

export type RouteId = v.InferOutput<typeof routeIdSchema>;

/** An absolute address on the editor's origin, spelled exactly as the address parser spells it. */
export const desktopEditorUrlSchema = v.pipe(
  v.string(),
  v.check((url) => getEditorUrl(url, null) === url),
);

/** What a page reports about the workspace of its tab. */
export const desktopDraftMetadataProperties = {
  url: desktopEditorUrlSchema,
  /** Null for a page that was not found. */
  pageId: v.nullable(routeIdSchema),
  /** The title of a workspace that is saved to the cloud. */
  workspaceTitle: v.optional(v.string()),
  /** Names one loaded workspace of one page, so that two in the same tab are told apart. */
  workspaceId: v.pipe(v.string(), v.minLength(1), v.maxLength(128)),
  /** There are changes that its destination does not have. */
  isDirty: v.boolean(),
  leftSidebarWidth: v.optional(finiteNumberSchema),
  /** Null for the default width. */
  rightSidebarWidth: v.optional(v.nullable(finiteNumberSchema)),
  leftSidebarVisible: v.optional(v.boolean()),
  /** The names of all sections of the details panel in their order, and of those that are open. */
  detailsOrder: v.optional(v.array(v.string())),
  visibleDetails: v.optional(v.array(v.string())),
  destination: workspaceSaveDestinationSchema,
  /** The page has not loaded the file yet that the tab was opened with. */
  isImporting: v.optional(v.boolean()),
};

const draftMetadata = v.strictObject(desktopDraftMetadataProperties);

export type DesktopDraftMetadata = v.InferOutput<typeof draftMetadata>;

/**
 * What a page sends to have its draft kept. Without `workspace` only the metadata changed; null
 * means that the page shows no workspace.
 */
export const desktopDraftCheckpointSchema = v.strictObject({
  ...desktopDraftMetadataProperties,
  workspace: v.optional(v.nullable(desktopWorkspaceSchema)),
});

export type DesktopDraftCheckpoint = v.InferOutput<typeof desktopDraftCheckpointSchema>;

/** What a page sends to have its workspace written to a file. */
export const desktopFileSaveSchema = v.strictObject({
  workspace: desktopEditorContentSchema,
  /** The tab as it is before the save. */
  draft: v.strictObject({ ...desktopDraftMetadataProperties, recovery: recoveryDetailsSchema }),
  /** The tab as it will be once the file is written. */
  saved: draftMetadata,
  /** Asks for a file name even when the tab has a file. */
  saveAs: v.boolean(),
});

export type DesktopFileSave = v.InferOutput<typeof desktopFileSaveSchema>;
