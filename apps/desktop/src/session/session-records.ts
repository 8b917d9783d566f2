import { isAbsolute } from "node:path";
import { type DesktopWorkspace, desktopDraftMetadataProperties } from "@sievelab/schemas";
import { MAX_TAB_NAME_LENGTH } from "@sievelab/shared";
import * as v from "valibot";
import { isDraftName } from "./draft-name.ts";

/** The only form of the session index so far. */
export const SESSION_VERSION = 1;

const absolutePathSchema = v.pipe(v.string(), v.check(isAbsolute));

const snapshotNameSchema = v.pipe(v.string(), v.check(isDraftName));

export const storedTabSchema = v.object({
  ...desktopDraftMetadataProperties,
  pageId: v.optional(desktopDraftMetadataProperties.pageId),
  workspaceId: v.optional(desktopDraftMetadataProperties.workspaceId),
  id: v.string(),
  /** The name that the user gave the tab. */
  name: v.optional(v.pipe(v.string(), v.maxLength(MAX_TAB_NAME_LENGTH))),
  /** The workspace file that the tab is saved to. */
  filePath: v.optional(absolutePathSchema),
  /** The SHA-256 of that file as this application last read or wrote it. */
  fileDigest: v.optional(v.string()),
  /** A file that the tab was opened with and has not loaded yet. */
  importPath: v.optional(absolutePathSchema),
  snapshotFileName: v.nullable(snapshotNameSchema),
});

/** The session index, `index.json`; each tab is checked by itself. */
export const manifestSchema = v.object({
  version: v.literal(SESSION_VERSION),
  upstream: v.nullable(v.string()),
  activeId: v.nullable(v.string()),
  tabs: v.array(v.unknown()),
});

/** A tab in memory; `data` is its draft, unless that lies on the disk since an earlier start. */
export type SessionTab = v.InferOutput<typeof storedTabSchema> & { data?: DesktopWorkspace };

/** The open tabs in their order. It is never changed in place. */
export interface SessionState {
  /** The origin of the backend server that the session belongs to. */
  upstream: string | null;
  /** Null exactly when there is no tab. */
  activeId: string | null;
  tabs: readonly SessionTab[];
}

/** The names of the drafts that tabs go on with. */
export function getDrafts(tabs: readonly SessionTab[]): Set<string> {
  return new Set(tabs.flatMap((tab) => tab.snapshotFileName ?? []));
}
