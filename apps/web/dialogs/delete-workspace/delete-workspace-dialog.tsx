/*
 * Binds the question before a deletion to its handle and loads the popup's code by a dynamic
 * import.
 */
import { Dialog } from "@base-ui/react/dialog";
import { deleteWorkspaceDialogHandle } from "../../connections/index.ts";
import { AlertDialogRoot, LazyPopup } from "../../ui/index.ts";

const loadPopup = async () => (await import("./delete-workspace-popup.tsx")).DeleteWorkspacePopup;

/** Opened by its handle, from the menu of any saved workspace. */
export function DeleteWorkspaceDialog() {
  // The payload becomes the popup's props, so nothing is drawn while there is none. Closing goes
  // through the same handle that opened it.
  return (
    <AlertDialogRoot handle={deleteWorkspaceDialogHandle}>
      {({ payload }) =>
        payload && (
          <Dialog.Portal>
            <LazyPopup
              loadPopup={loadPopup}
              popupProps={payload}
              closeDialog={() => deleteWorkspaceDialogHandle.close()}
            />
          </Dialog.Portal>
        )
      }
    </AlertDialogRoot>
  );
}
