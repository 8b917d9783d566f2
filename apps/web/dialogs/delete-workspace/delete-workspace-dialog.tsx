import { Dialog } from "@base-ui/react/dialog";
import { Suspense } from "react";
import { deleteWorkspaceDialogHandle } from "../../connections/index.ts";
import { AlertDialogRoot, useLazyComponent } from "../../ui/index.ts";

const load = async () => (await import("./delete-workspace-popup.tsx")).DeleteWorkspacePopup;

/** Opened by its handle, from the menu of any saved workspace. */
export function DeleteWorkspaceDialog() {
  const { LazyComponent: DeleteWorkspacePopup } = useLazyComponent(load);
  return (
    <AlertDialogRoot handle={deleteWorkspaceDialogHandle}>
      {({ payload }) =>
        payload && (
          <Dialog.Portal>
            <Suspense>
              <DeleteWorkspacePopup {...payload} />
            </Suspense>
          </Dialog.Portal>
        )
      }
    </AlertDialogRoot>
  );
}
