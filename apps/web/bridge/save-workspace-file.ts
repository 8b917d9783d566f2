import type { DesktopDraftMetadata } from "@sievelab/schemas";
import { createEditorPath, createWorkspaceIdentity } from "@sievelab/shared";
import { getDesktopRuntime } from "../page/index.ts";
import { selectWorkspaceBaseline, workspaceSavedToFile } from "../store/index.ts";
import type { DesktopEditorBridge } from "./desktop-editor-bridge.ts";
import { selectFileContent, selectRecoveryDetails } from "./draft-content.ts";

/**
 * Writes the open workspace to a file through the shell; false when there is none or the user
 * cancelled. A workspace with a permalink leaves it: from then on the tab is the file's.
 */
export async function saveWorkspaceFile(
  bridge: DesktopEditorBridge,
  saveAs: boolean,
): Promise<boolean> {
  const { store } = bridge;
  const draft = bridge.draft(true);
  const state = store.getState();
  const { editorMode, identity } = state.workspace;
  const localPath = draft?.destination === "cloud" ? createEditorPath({ editorMode }) : null;
  const baseline = selectWorkspaceBaseline(
    state,
    localPath ? createWorkspaceIdentity({ editorMode, permalink: null }) : identity,
  );
  if (!draft || !baseline) return false;

  const { workspace: _, ...metadata } = draft;
  const { workspaceTitle: __, ...untitled } = metadata;
  const saved: DesktopDraftMetadata = {
    ...untitled,
    url: localPath ? new URL(localPath, draft.url).href : draft.url,
    destination: "file",
    isDirty: false,
  };
  const content = selectFileContent(state);
  const wasWritten = await getDesktopRuntime().saveWorkspaceFile({
    workspace: content,
    draft: { ...metadata, recovery: selectRecoveryDetails(state) },
    saved,
    saveAs,
  });
  if (!wasWritten) return false;

  bridge.submittedDraft = { ...saved, workspace: content };
  const present = store.getState();
  // The user may have opened another workspace while the dialog was open.
  const isSameWorkspace =
    present.regexEditor.routeLoadId === state.regexEditor.routeLoadId &&
    present.workspace.identity === identity;
  if (isSameWorkspace) {
    store.dispatch(workspaceSavedToFile({ baseline, editorMode }));
    if (localPath) await bridge.moveToFileRoute({ ...saved, identity: baseline.key });
  }
  return true;
}
