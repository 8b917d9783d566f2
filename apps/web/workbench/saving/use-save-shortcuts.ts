/*
 * Binds one shortcut to the save command that suits the workspace and another to the question
 * where to save. Both are switched off while the desktop editor has a file save under way, that
 * is, while its fileSave value is not null.
 */
import { SAVE_WORKSPACE, UPDATE_WORKSPACE } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { getDesktopEditor } from "../../bridge/index.ts";
import { usePageValue } from "../../page/index.ts";
import { useShortcuts } from "../../shortcuts/index.ts";
import { useAppStore } from "../../store/index.ts";
import { askWhereToSave, selectSaveCommand } from "./save-commands.ts";

/** Binds the keys that save the workspace, also while the entries for it are hidden. */
export function useSaveShortcuts(): void {
  const store = useAppStore();
  const isSaving = usePageValue(getDesktopEditor().fileSave) !== null;
  useShortcuts(
    () => [
      {
        shortcut: SAVE_WORKSPACE,
        description: t("Save"),
        group: "workspace",
        // Reads the state at the key press, not at binding, so the bindings need renewing only
        // when the store itself changes.
        handler: () => selectSaveCommand(store.getState()).run(),
      },
      {
        shortcut: UPDATE_WORKSPACE,
        description: t("Save As…"),
        group: "workspace",
        handler: () => askWhereToSave(),
      },
    ],
    [store],
    { enabled: !isSaving },
  );
}
