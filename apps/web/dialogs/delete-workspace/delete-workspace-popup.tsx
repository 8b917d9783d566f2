/*
 * Offers the versions of a saved workspace that can be deleted, sends the chosen one to the server
 * and then moves the page on if it showed what is gone. The delete code is both the value of the
 * selection and the proof sent with the request. Whether there are unsaved changes is read before
 * the request, and the address after it.
 */
import { t } from "@sievelab/translations";
import { useState } from "react";
import { getDesktopEditor } from "../../bridge/index.ts";
import { deleteWorkspaceDialogHandle } from "../../connections/index.ts";
import { type DeleteCodeEntry, showToast } from "../../page/index.ts";
import {
  getFlushedState,
  selectWorkspaceDirty,
  useAppStore,
  workspaceApi,
  workspaceDetached,
} from "../../store/index.ts";
import { ConfirmDialogPopup, Select, useBusyDialog } from "../../ui/index.ts";
import styles from "./delete-workspace-popup.module.css";
import { findPathAfterDeletion } from "./path-after-deletion.ts";

/** Asks which version of a saved workspace to delete, or all of them, and deletes it. */
export function DeleteWorkspacePopup({
  name,
  regex,
  permalinkFragment,
  deleteCode,
  versions,
}: DeleteCodeEntry & { name: string; regex: string | null }) {
  // The entry for the whole workspace has the version null and stands first. It is left out when
  // its code is not known, and then only single versions can be chosen.
  const choices = [...(deleteCode === null ? [] : [{ version: null, deleteCode }]), ...versions];
  const [chosenCode, setChosenCode] = useState<string | null>(null);
  const store = useAppStore();
  const [deleteWorkspace, { isLoading }] = workspaceApi.useDeleteWorkspaceMutation();
  useBusyDialog(isLoading);

  async function confirm(): Promise<void> {
    const chosen = choices.find((choice) => choice.deleteCode === chosenCode);
    if (!chosen) return;
    // Carries the fragment, the version and the code, so that the request and the search for the
    // next path speak of the same thing.
    const deleted = { permalinkFragment, ...chosen };
    const isUnsaved = selectWorkspaceDirty(getFlushedState(store));
    const { data: left, error } = await deleteWorkspace(deleted);
    // A failure leaves the dialog open with its choice, so that the user can try again.
    if (error) {
      console.warn("Unable to delete workspace", error);
      showToast(t("Unable to delete workspace, please try again"), { type: "error" });
      return;
    }
    showToast(t("Successfully deleted workspace"), { type: "success" });
    deleteWorkspaceDialogHandle.close();
    // The page may have moved on in the meantime.
    const { router } = getDesktopEditor();
    // With version 3 on the page and versions 1 and 4 left, deleting 3 leads to 4. With unsaved
    // changes it leads to a new workspace instead.
    const next = findPathAfterDeletion(router.state.location.pathname, deleted, left, isUnsaved);
    // The page shows something else, so neither its address nor its state may change.
    if (next === null) return;
    // What was typed since the last save was not meant.
    if (isUnsaved) store.dispatch(workspaceDetached());
    // Replaces the entry in the history, so that going back does not lead to the deleted address.
    void router.navigate(next, { replace: true });
  }

  return (
    <ConfirmDialogPopup
      title={t("Which version do you want to delete?")}
      confirmText={t("Delete forever")}
      isDanger
      isConfirmDisabled={chosenCode === null}
      isLoading={isLoading}
      onConfirmClick={confirm}
    >
      <div className={styles.name}>
        <strong>{name}</strong>
        {regex && <code>{regex}</code>}
      </div>
      <fieldset disabled={isLoading} className={styles.choice}>
        <legend>{t("Pick version to delete")}</legend>
        <Select
          aria-label={t("Pick version to delete")}
          placeholder={t("Select a version")}
          options={choices.map(({ version, deleteCode: value }) => ({
            value,
            label: version === null ? t("All versions") : t("Version {1}", version),
          }))}
          value={chosenCode}
          disabled={isLoading}
          onValueChange={setChosenCode}
        />
      </fieldset>
      {t("Deleted work cannot be recovered.")}
    </ConfirmDialogPopup>
  );
}
