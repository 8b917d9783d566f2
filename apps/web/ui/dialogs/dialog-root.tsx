import { AlertDialog } from "@base-ui/react/alert-dialog";
import { Dialog } from "@base-ui/react/dialog";

interface BusyProps {
  /** Works on something that must not be left alone: neither Escape nor a press outside closes it. */
  isBusy?: boolean;
}

function cancelEscape(details: Dialog.Root.ChangeEventDetails, isBusy: boolean): boolean {
  if (!isBusy || details.reason !== "escape-key") return false;
  details.cancel();
  return true;
}

/** Holds one dialog: its state, its handle and its popup. */
export function DialogRoot<Payload = unknown>({
  isBusy = false,
  disablePointerDismissal = false,
  onOpenChange,
  ...rest
}: Dialog.Root.Props<Payload> & BusyProps) {
  return (
    <Dialog.Root
      {...rest}
      disablePointerDismissal={isBusy || disablePointerDismissal}
      onOpenChange={(open, details) => {
        if (!cancelEscape(details, isBusy)) onOpenChange?.(open, details);
      }}
    />
  );
}

/** Holds a dialog that must be answered: a press outside never closes it. */
export function AlertDialogRoot<Payload = unknown>({
  isBusy = false,
  onOpenChange,
  ...rest
}: AlertDialog.Root.Props<Payload> & BusyProps) {
  return (
    <AlertDialog.Root
      {...rest}
      onOpenChange={(open, details) => {
        if (!cancelEscape(details, isBusy)) onOpenChange?.(open, details);
      }}
    />
  );
}
