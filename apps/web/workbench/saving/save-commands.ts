import { Dialog } from "@base-ui/react/dialog";
import { getErrorMessage } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { CloudUpload, FileDown, Save } from "lucide-react";
import { getDesktopEditor } from "../../bridge/index.ts";
import { isUpstreamLocal, showToast, trackEvent } from "../../page/index.ts";
import {
  type AppStore,
  chooseSaveMode,
  findReaders,
  getFlushedState,
  isReadByOthers,
  type RootState,
  selectWorkspaceDirty,
} from "../../store/index.ts";
import type { IconComponent } from "../../ui/index.ts";
import { selectCanEditPermalink, selectCanSave } from "./save-selectors.ts";
import type { CloudSave, CloudSaveRequest, SavedWorkspaceResult } from "./send-workspace.ts";

/** A save to the server that is under way, for the dialog that tells how it goes. */
export interface CloudSaveProgress {
  mode: CloudSave["mode"];
  /** Null when the page has gone on. */
  outcome: Promise<SavedWorkspaceResult | { error: unknown } | null>;
}

/** What has to be said about a new version of the open workspace before it is saved. */
export interface UpdateQuestion {
  /** Somebody has saved it since the open version. */
  newerVersion?: number;
}

/** Asks where to save, and says who will read it there. */
export const saveDestinationDialogHandle = Dialog.createHandle<{ update?: UpdateQuestion }>();

/** Without a question about the open workspace; the handle would keep that of the last opening. */
export function askWhereToSave(update?: UpdateQuestion): void {
  saveDestinationDialogHandle.openWithPayload({ update });
}

export const cloudSaveDialogHandle = Dialog.createHandle<CloudSaveProgress>();

export async function saveToFile({ saveAs }: { saveAs: boolean }): Promise<void> {
  try {
    if (await getDesktopEditor().saveFile(saveAs)) {
      showToast(t("Workspace saved to file"), { type: "success" });
    }
  } catch (error) {
    showToast(getErrorMessage(error), { type: "error" });
  }
}

/** Why a save to the server makes no sense now; null when it does. */
function findObstacle(mode: CloudSave["mode"], state: RootState) {
  if (!selectCanSave(state) || (mode === "update" && !selectCanEditPermalink(state))) {
    return { type: "warning", message: t("Cannot save this workspace right now") } as const;
  }
  if (mode === "update" && !selectWorkspaceDirty(state)) {
    return { type: "info", message: t("This workspace is already saved") } as const;
  }
  return null;
}

/**
 * Who has let whom read which workspace in this tab: they are asked once, and again after they have signed
 * in or chosen how open their workspaces are to be.
 */
const agreements = new Set<string>();

function describeAgreement({ workspace, user, settings }: RootState): string {
  const { permalinkDetails } = workspace;
  const readers = findReaders(permalinkDetails, isUpstreamLocal());
  return [permalinkDetails.fragment, readers, user.userId, settings.saveMode].join(" ");
}

/** The user has been told who reads the open workspace. */
export function agreeToReaders(): void {
  agreements.add(describeAgreement(getDesktopEditor().store.getState()));
}

/** Whether a new version can be saved without a word: nobody else reads it, or the user knows. */
function isUpdateAgreed(state: RootState): boolean {
  const readers = findReaders(state.workspace.permalinkDetails, isUpstreamLocal());
  return !isReadByOthers(readers) || agreements.has(describeAgreement(state));
}

/** Sends the workspace; who closes the dialog meanwhile waits no more. */
async function send(store: AppStore, save: CloudSave): CloudSaveProgress["outcome"] {
  try {
    const { sendWorkspace } = await import("./send-workspace.ts");
    return await sendWorkspace(store, save, () => cloudSaveDialogHandle.isOpen);
  } catch (error) {
    return { error };
  }
}

export function saveToCloud(request: CloudSaveRequest): void {
  const { mode } = request;
  if (cloudSaveDialogHandle.isOpen) return;
  const { store, router } = getDesktopEditor();
  if (router.state.navigation.state !== "idle") {
    showToast(t("Wait for the page to load before saving."), { type: "info" });
    return;
  }
  const state = getFlushedState(store);
  const obstacle = findObstacle(mode, state);
  if (!obstacle && mode === "update" && !isUpdateAgreed(state)) {
    askWhereToSave({});
    return;
  }
  const isSaved = state.workspace.permalinkDetails.fragment !== null;
  const operation = mode === "update" ? mode : isSaved ? "fork" : "save-new";
  trackEvent("workspace.save_requested", { operation });
  if (obstacle) showToast(obstacle.message, { type: obstacle.type });
  else cloudSaveDialogHandle.openWithPayload({ mode, outcome: send(store, { ...request, state }) });
}

/** On one's own computer nobody else reads it, whatever its mode: there is nothing to ask. */
function saveLocalCopy(): void {
  const state = getDesktopEditor().store.getState();
  saveToCloud({ mode: "save", saveMode: chooseSaveMode(state, state.settings.saveMode) });
}

interface SaveCommand {
  label: TextKey;
  /** The same for the server inside this program, which is no cloud. */
  localLabel?: TextKey;
  icon: IconComponent;
  run: () => void;
}

const saveCommands = {
  choose: { label: "Save…", icon: Save, run: () => askWhereToSave() },
  file: { label: "Save to file", icon: FileDown, run: () => void saveToFile({ saveAs: false }) },
  update: {
    label: "Save to cloud",
    localLabel: "Save with a link",
    icon: CloudUpload,
    run: () => saveToCloud({ mode: "update" }),
  },
  copy: {
    label: "Save a cloud copy",
    localLabel: "Create a copy with a link",
    icon: CloudUpload,
    // The dialog says whether the copy is public; what it is made of may be private.
    run: () => (isUpstreamLocal() ? saveLocalCopy() : askWhereToSave()),
  },
} satisfies Record<string, SaveCommand>;

/** What saving means for the open workspace: it goes where it was saved last. */
export function selectSaveCommand(state: RootState): SaveCommand {
  const { saveDestination } = state.workspace;
  if (saveDestination === null) return saveCommands.choose;
  if (saveDestination === "file") return saveCommands.file;
  return selectCanEditPermalink(state) ? saveCommands.update : saveCommands.copy;
}
