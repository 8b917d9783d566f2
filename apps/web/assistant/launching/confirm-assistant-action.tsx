import { AlertDialog } from "@base-ui/react/alert-dialog";
import { AlertDialogRoot, PortalConfirmDialogPopup } from "../../ui/index.ts";

/** Something that would throw away what the user has; all texts are translated. */
export interface AssistantAction {
  title: string;
  message: string;
  confirmText: string;
  onConfirm: () => void;
}

const confirmDialogHandle = AlertDialog.createHandle<AssistantAction>();

/** Does it at once, or asks first when there is something to lose. */
export function confirmAssistantAction(needsConfirmation: boolean, action: AssistantAction): void {
  if (needsConfirmation) confirmDialogHandle.openWithPayload(action);
  else action.onConfirm();
}

/** Asks what `confirmAssistantAction` wants to know. Once for the page. */
export function AssistantConfirmDialog() {
  return (
    <AlertDialogRoot handle={confirmDialogHandle}>
      {({ payload }) =>
        payload && (
          <PortalConfirmDialogPopup
            title={payload.title}
            confirmText={payload.confirmText}
            closeOnConfirm
            onConfirmClick={payload.onConfirm}
          >
            <p>{payload.message}</p>
          </PortalConfirmDialogPopup>
        )
      }
    </AlertDialogRoot>
  );
}
