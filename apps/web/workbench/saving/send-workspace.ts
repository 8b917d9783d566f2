import type { SaveWorkspaceResult } from "@sievelab/schemas";
import { createEditorPath, createWorkspaceIdentity } from "@sievelab/shared";
import {
  type AppStore,
  getErrorStatus,
  permalinkChanged,
  type RootState,
  refetchWorkspace,
  selectWorkspaceBaseline,
  selectWorkspaceContent,
  workspaceApi,
} from "../../store/index.ts";

/** A save to the server that was asked for. */
export interface CloudSave {
  /** "update" adds a version to the open permalink, "save" makes a new one. */
  mode: "save" | "update";
  /** The page as it was when the user asked. */
  state: RootState;
}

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
  { mode, state }: CloudSave,
  isWanted: () => boolean,
): Promise<SavedWorkspaceResult | null> {
  const { user, settings, regexEditor, workspace } = state;
  const { editorMode, identity } = workspace;
  const opened = `${regexEditor.routeLoadId} ${identity}`;
  const saveCode = saveCodes.get(opened) ?? crypto.randomUUID();
  saveCodes.set(opened, saveCode);
  const body = {
    ...selectWorkspaceContent(state),
    permalinkFragment: mode === "update" ? workspace.permalinkDetails.fragment : null,
    saveMode: user.signedIn && mode === "save" ? settings.saveMode : undefined,
    saveCode,
  };
  const { saveWorkspace } = workspaceApi.endpoints;
  const request = dispatch(saveWorkspace.initiate({ body }, { track: false }));
  const saved = await request.unwrap().catch(async (error) => {
    // The workspace has been closed or deleted since: once the page knows, the next save makes a copy.
    if ([403, 404].includes(getErrorStatus(error))) {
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
