/*
 * Asks for confirmation, deletes the library entry named in the handle's payload, and then leads
 * back to the list. A successful request sets isDeleted and closes the dialog; the navigation
 * waits until the closing is complete.
 */
import { t } from "@sievelab/translations";
import { useState } from "react";
import { useLocation, useNavigate } from "react-router";
import { showToast } from "../page/index.ts";
import { libraryApi } from "../store/index.ts";
import { AlertDialogRoot, PortalConfirmDialogPopup } from "../ui/index.ts";
import { deleteLibraryEntryDialogHandle } from "./library-entry-actions.tsx";

/** Asks a moderator before an entry is gone for good. */
export function DeleteLibraryEntryDialog() {
  const location = useLocation();
  const navigate = useNavigate();
  const [deleteEntry, { isLoading }] = libraryApi.useDeleteLibraryEntryMutation();
  const [isDeleted, setIsDeleted] = useState(false);

  async function confirm(permalinkFragment: string): Promise<void> {
    const { error } = await deleteEntry({ permalinkFragment });
    if (error) {
      console.warn("Unable to delete library entry", error);
      const message = t("Unable to delete Community Library entry, please try again");
      showToast(message, { type: "error" });
      // The dialog stays open with its payload, so the deletion can be tried again at once.
      return;
    }
    showToast(t("Community Library entry deleted"), { type: "success" });
    // Tells finishClosing that this closing follows a deletion; after a cancelled dialog the user
    // stays where they were.
    setIsDeleted(true);
    deleteLibraryEntryDialogHandle.close();
  }

  /** The entry may still be shown over the list. */
  function finishClosing(isOpen: boolean): void {
    if (isOpen || !isDeleted) return;
    // Without this reset, cancelling a later dialog would navigate as well.
    setIsDeleted(false);
    // Only the path is replaced, so /library/a?search=date becomes /library?search=date and the
    // search in the list survives.
    void navigate({ ...location, pathname: "/library" });
  }

  return (
    <AlertDialogRoot
      handle={deleteLibraryEntryDialogHandle}
      isBusy={isLoading}
      onOpenChangeComplete={finishClosing}
    >
      {({ payload }) =>
        payload && (
          <PortalConfirmDialogPopup
            title={t("Delete Community Library Entry?")}
            confirmText={t("Yes, delete")}
            isDanger
            isLoading={isLoading}
            onConfirmClick={() => confirm(payload.permalinkFragment)}
          >
            {t("Are you sure you want to delete this Community Library entry?")}
            <p>
              <strong>{payload.title}</strong>
            </p>
            <p>{t("The data can never be recovered again!")}</p>
          </PortalConfirmDialogPopup>
        )
      }
    </AlertDialogRoot>
  );
}
