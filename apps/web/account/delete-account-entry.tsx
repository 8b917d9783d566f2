/*
 * Asks for a ticked acknowledgement, deletes the account and then signs the user out. Success
 * closes the dialog, and only when it has finished closing does finishClosing refresh the access.
 * A failure leaves the dialog open with the box still ticked, so the user can try again at once.
 */
import { AlertDialog } from "@base-ui/react/alert-dialog";
import { t } from "@sievelab/translations";
import { Trash2 } from "lucide-react";
import { useState } from "react";
import { getDesktopRuntime, showToast } from "../page/index.ts";
import { accountApi, forgetQuizAnswers, useAppStore } from "../store/index.ts";
import { AlertDialogRoot, Checkbox, NavButton, PortalConfirmDialogPopup } from "../ui/index.ts";
import styles from "./delete-account-entry.module.css";

/** Deletes the account with everything in it, after a question that cannot be answered in passing. */
export function DeleteAccountEntry() {
  const store = useAppStore();
  const [isOpen, setIsOpen] = useState(false);
  const [isAcknowledged, setIsAcknowledged] = useState(false);
  const [deleteAccount, { isLoading, isSuccess }] = accountApi.useDeleteAccountMutation();

  async function confirm(): Promise<void> {
    // The mutation's promise resolves with an error instead of rejecting, so failure has to be
    // read from the result; a try block would not catch it.
    const { error } = await deleteAccount();
    if (!error) {
      // Comes only after the server has confirmed, so a failed deletion leaves the quiz answers
      // alone.
      forgetQuizAnswers(store);
      return setIsOpen(false);
    }
    console.warn("Unable to delete account", error);
    showToast(t("Unable to delete account, please try again"), { type: "error" });
  }

  /** The shell finds nobody signed in any more, and loads every page anew. */
  function finishClosing(open: boolean): void {
    // Also called when the dialog has finished opening, where there is nothing to do.
    if (open) return;
    // Every new opening starts with an empty box, whether the last one was cancelled or confirmed.
    setIsAcknowledged(false);
    // Cancelling ends here, still signed in.
    if (!isSuccess) return;
    getDesktopRuntime()
      .refreshAccess(true)
      .catch((error) => console.warn("Unable to sign out of the deleted account", error));
  }

  // isLoading marks the dialog as busy and also disables the checkbox, so the acknowledgement
  // cannot be withdrawn while the deletion is running.
  return (
    <AlertDialogRoot
      open={isOpen}
      onOpenChange={setIsOpen}
      onOpenChangeComplete={finishClosing}
      isBusy={isLoading}
    >
      <AlertDialog.Trigger
        render={
          <NavButton tone="danger" icon={<Trash2 />}>
            {t("Delete Account")}
          </NavButton>
        }
      />
      <PortalConfirmDialogPopup
        title={t("Delete Account and Data")}
        confirmText={t("Yes, delete everything")}
        isDanger
        isConfirmDisabled={!isAcknowledged}
        isLoading={isLoading}
        onConfirmClick={confirm}
      >
        <div className={styles.question}>
          <strong>{t("Are you sure you want to delete your account?")}</strong>
          <p>
            {t(
              "All data associated with your account will be permanently deleted, including your saved workspaces, Community Library entries, and quiz progress.",
            )}
          </p>
          <Checkbox
            checked={isAcknowledged}
            onCheckedChange={setIsAcknowledged}
            disabled={isLoading}
          >
            {t("I understand that my data can never be recovered.")}
          </Checkbox>
        </div>
      </PortalConfirmDialogPopup>
    </AlertDialogRoot>
  );
}
