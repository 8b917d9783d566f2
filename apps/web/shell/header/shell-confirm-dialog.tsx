import { AlertDialog } from "@base-ui/react/alert-dialog";
import {
  AlertDialogRoot,
  type ConfirmDialogPopupProps,
  PortalConfirmDialogPopup,
} from "../../ui/index.ts";

const handle = AlertDialog.createHandle<ConfirmDialogPopupProps>();

/** Asks a question before the whole window; while one is open, another is dropped. */
export function confirmInShell(question: ConfirmDialogPopupProps): void {
  if (!handle.isOpen) handle.openWithPayload(question);
}

/** Draws the question that `confirmInShell` asks. */
export function ShellConfirmDialog() {
  return (
    <AlertDialogRoot handle={handle}>
      {({ payload }) => payload && <PortalConfirmDialogPopup closeOnConfirm {...payload} />}
    </AlertDialogRoot>
  );
}
