import type { SaveWorkspaceResult } from "@sievelab/schemas";
import { createEditorPath, createWorkspaceIdentity } from "@sievelab/shared";
import {
  type AppStore,
  getErrorStatus,
  permalinkChanged,
  type RootState,
  refetchWorkspace,
  type SaveMode,
  selectWorkspaceBaseline,
  selectWorkspaceContent,
  workspaceApi,
} from "../../store/index.ts";
import { findNewestKnown } from "./known-versions.ts";

/** What the user has asked for: another workspace, or another version of the open one. */
export type CloudSaveRequest =
  /** Nothing may choose the mode anew after the user was told who will read it. */
  { mode: "save"; saveMode: SaveMode | undefined } | { mode: "update" };

/** A save to the server, with the page as it was when the user asked. */
export type CloudSave = CloudSaveRequest & { state: RootState };

/**
 * The codes of saves that the page does not know to have succeeded, by the workspace that was open. An
 * answer can get lost after the server has saved: until one comes, every attempt is the same save.
 */
const saveCodes = new Map<string, string>();

/** What became of a workspace on the server, and its path in the mode that the editor shows. */
export type SavedWorkspaceResult = SaveWorkspaceResult & { path: string };

/**
 * Saves the workspace on the server as it was when the user asked. Null when nobody waits any more or
 * the page has gone on to another workspace, which is left alone. A refused request is raised.
 */
export async function sendWorkspace(
  { dispatch, getState }: AppStore,
  save: CloudSave,
  isWanted: () => boolean,
): Promise<SavedWorkspaceResult | null> {
  const { mode, state } = save;
  const { regexEditor, workspace } = state;
  const { fragment, version: openVersion, isPrivate } = workspace.permalinkDetails;
  const { editorMode, identity } = workspace;
  const opened = `${regexEditor.routeLoadId} ${identity}`;
  const saveCode = saveCodes.get(opened) ?? crypto.randomUUID();
  saveCodes.set(opened, saveCode);
  const body = {
    ...selectWorkspaceContent(state),
    permalinkFragment: mode === "update" ? fragment : null,
    saveMode: mode === "save" ? save.saveMode : undefined,
    saveCode,
  };
  const isKnown = mode === "update" && fragment !== null && openVersion !== null;
  const known = isKnown
    ? { basedOn: findNewestKnown(fragment, openVersion), isPrivate }
    : undefined;
  const { saveWorkspace } = workspaceApi.endpoints;
  const request = dispatch(saveWorkspace.initiate({ body, known }, { track: false }));
  const saved = await request.unwrap().catch(async (error) => {
    // The workspace has been closed, deleted or opened to all since, which the next save must know.
    if ([403, 404, 409].includes(getErrorStatus(error))) {
      await refetchWorkspace(dispatch, workspace.permalinkDetails).catch(() => {});
    }
    throw error;
  });

  const present = getState();
  const isSamePage =
    isWanted() &&
    present.regexEditor.routeLoadId === regexEditor.routeLoadId &&
    present.workspace.identity === identity;
  const { permalinkFragment, version } = saved;
  const permalink = { permalinkFragment, version };
  const snapshot = selectWorkspaceBaseline(
    state,
    createWorkspaceIdentity({ editorMode, permalink }),
  );
  if (!isSamePage || !snapshot) return null;
  saveCodes.delete(opened);
  const { saveMode } = body;
  dispatch(permalinkChanged({ ...saved, snapshot, editorMode, mode, saveMode }));
  return { ...saved, path: createEditorPath({ ...permalink, editorMode }) };
}

/** Finds what has come since the open version; undefined when nothing has. */
export async function findNewerVersion({
  dispatch,
  getState,
}: AppStore): Promise<number | undefined> {
  const { fragment, version } = getState().workspace.permalinkDetails;
  if (fragment === null || version === null) return undefined;
  const { getWorkspaceVersions } = workspaceApi.endpoints;
  const options = { subscribe: false, forceRefetch: true };
  const request = getWorkspaceVersions.initiate({ permalinkFragment: fragment }, options);
  const { versions } = await dispatch(request).unwrap();
  return versions.findLast((listed) => listed.version > version)?.version;
}
