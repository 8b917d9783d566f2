import { Dialog } from "@base-ui/react/dialog";
import { getErrorMessage } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { CloudUpload, FileDown, Save } from "lucide-react";
import { getDesktopEditor } from "../../bridge/index.ts";
import { isUpstreamLocal, showToast, trackEvent } from "../../page/index.ts";
import {
  type AppStore,
  getErrorStatus,
  getFlushedState,
  getSaveErrorMessage,
  type RootState,
  selectWorkspaceDirty,
} from "../../store/index.ts";
import type { IconComponent } from "../../ui/index.ts";
import { selectCanEditPermalink, selectCanSave } from "./save-selectors.ts";
import type { CloudSave, SavedWorkspaceResult } from "./send-workspace.ts";

/** What has come of a save to the server: what is saved, or the status of the error. */
export type CloudSaveOutcome = SavedWorkspaceResult | { errorStatus: number };

/** A save to the server that is under way, for the dialog that tells how it goes. */
export interface CloudSaveProgress {
  mode: CloudSave["mode"];
  /** Null when the page has gone on. */
  outcome: Promise<CloudSaveOutcome | null>;
}

/** Asks whether to save to a file or to the server. */
export const saveDestinationDialogHandle = Dialog.createHandle<object>();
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

/** For a reason that says what to do, in milliseconds. */
const READING_TIME = 15_000;

/** Sends the workspace; who closes the dialog meanwhile waits no more. */
async function send(store: AppStore, save: CloudSave): CloudSaveProgress["outcome"] {
  const isWanted = () => cloudSaveDialogHandle.isOpen;
  try {
    const { sendWorkspace } = await import("./send-workspace.ts");
    return await sendWorkspace(store, save, isWanted);
  } catch (error) {
    const message = getSaveErrorMessage(error);
    if (isWanted() && message) showToast(message, { type: "error", timeout: READING_TIME });
    return { errorStatus: getErrorStatus(error) };
  }
}

export function saveToCloud(mode: CloudSave["mode"]): void {
  if (cloudSaveDialogHandle.isOpen) return;
  const { store, router } = getDesktopEditor();
  if (router.state.navigation.state !== "idle") {
    showToast(t("Wait for the page to load before saving."), { type: "info" });
    return;
  }
  const state = getFlushedState(store);
  const isSaved = state.workspace.permalinkDetails.fragment !== null;
  const operation = mode === "update" ? mode : isSaved ? "fork" : "save-new";
  trackEvent("workspace.save_requested", { operation });
  const obstacle = findObstacle(mode, state);
  if (obstacle) showToast(obstacle.message, { type: obstacle.type });
  else cloudSaveDialogHandle.openWithPayload({ mode, outcome: send(store, { mode, state }) });
}

interface SaveCommand {
  label: TextKey;
  /** The same for the server inside this program, which is no cloud. */
  localLabel?: TextKey;
  icon: IconComponent;
  run: () => void;
}

const saveCommands = {
  choose: { label: "Save…", icon: Save, run: () => saveDestinationDialogHandle.open(null) },
  file: { label: "Save to file", icon: FileDown, run: () => void saveToFile({ saveAs: false }) },
  update: {
    label: "Save to cloud",
    localLabel: "Save with a link",
    icon: CloudUpload,
    run: () => saveToCloud("update"),
  },
  copy: {
    label: "Save a cloud copy",
    localLabel: "Create a copy with a link",
    icon: CloudUpload,
    // The dialog says whether the copy is public; what it is made of may be private.
    run: () => (isUpstreamLocal() ? saveToCloud("save") : saveDestinationDialogHandle.open(null)),
  },
} satisfies Record<string, SaveCommand>;

/** What saving means for the open workspace: it goes where it was saved last. */
export function selectSaveCommand(state: RootState): SaveCommand {
  const { saveDestination } = state.workspace;
  if (saveDestination === null) return saveCommands.choose;
  if (saveDestination === "file") return saveCommands.file;
  return selectCanEditPermalink(state) ? saveCommands.update : saveCommands.copy;
}
