import { Dialog } from "@base-ui/react/dialog";
import { deleteWorkspaceDialogHandle } from "../../connections/index.ts";
import { AlertDialogRoot, createLateComponent } from "../../ui/index.ts";

const DeleteWorkspacePopup = createLateComponent(
  async () => (await import("./delete-workspace-popup.tsx")).DeleteWorkspacePopup,
);

/** Opened by its handle, from the menu of any saved workspace. */
export function DeleteWorkspaceDialog() {
  return (
    <AlertDialogRoot handle={deleteWorkspaceDialogHandle}>
      {({ payload }) =>
        payload && (
          <Dialog.Portal>
            <DeleteWorkspacePopup {...payload} />
          </Dialog.Portal>
        )
      }
    </AlertDialogRoot>
  );
}
