/*
 * Saves the workspace to a file through the desktop editor, by keyboard or from the navigation.
 * Both ways end in saveFile, which reports the outcome as a toast. Both also watch the same
 * fileSave value, so a save that is running switches the keys off and shows in the buttons.
 */
import { getErrorMessage, SAVE_WORKSPACE, UPDATE_WORKSPACE } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { FileDown, FilePen } from "lucide-react";
import { getDesktopEditor } from "../bridge/index.ts";
import { showToast, usePageValue } from "../page/index.ts";
import { ShortcutHint, useShortcuts } from "../shortcuts/index.ts";
import { useAppSelector } from "../store/index.ts";
import { NavButton } from "../ui/index.ts";

/**
 * Failures are caught here, so callers may drop the promise. When the editor answers with false,
 * nothing was saved and nothing failed, and no toast appears.
 */
async function saveFile(saveAs: boolean): Promise<void> {
  try {
    if (await getDesktopEditor().saveFile(saveAs)) {
      showToast(t("Workspace saved to file"), { type: "success" });
    }
  } catch (error) {
    showToast(getErrorMessage(error), { type: "error" });
  }
}

/** Binds the keys that save the workspace, also while the entries for it are hidden. */
export function useSaveShortcuts(): void {
  // Anything but null means that a save is under way. The shortcuts are off until it ends, so a
  // second press does not start another.
  const isSaving = usePageValue(getDesktopEditor().fileSave) !== null;
  useShortcuts(
    () => [
      {
        shortcut: SAVE_WORKSPACE,
        description: t("Save"),
        group: "workspace",
        handler: () => void saveFile(false),
      },
      {
        shortcut: UPDATE_WORKSPACE,
        description: t("Save As…"),
        group: "workspace",
        handler: () => void saveFile(true),
      },
    ],
    [],
    { enabled: !isSaving },
  );
}

/** The entries of the navigation that write the workspace to a file. */
export function SaveEntries() {
  const isSaving = usePageValue(getDesktopEditor().fileSave) !== null;
  // Until the workspace belongs to a file, the navigation offers only the first entry. The
  // shortcut for saving under another name does not depend on this.
  const hasFile = useAppSelector(({ workspace }) => workspace.saveDestination === "file");
  return (
    <>
      <NavButton
        icon={<FileDown />}
        loading={isSaving}
        endAdornment={<ShortcutHint shortcut={SAVE_WORKSPACE} reveal="modifier" />}
        onClick={() => saveFile(false)}
      >
        {isSaving ? t("Saving…") : t("Save to file")}
      </NavButton>
      {hasFile && (
        <NavButton
          icon={<FilePen />}
          disabled={isSaving}
          endAdornment={<ShortcutHint shortcut={UPDATE_WORKSPACE} reveal="modifier" />}
          onClick={() => saveFile(true)}
        >
          {t("Save As…")}
        </NavButton>
      )}
    </>
  );
}
