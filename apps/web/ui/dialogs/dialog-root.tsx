import { AlertDialog } from "@base-ui/react/alert-dialog";
import { Dialog } from "@base-ui/react/dialog";
import { createContext, useContext, useEffect, useState } from "react";

interface BusyProps {
  /** Works on something that must not be left alone: neither Escape nor a press outside closes it. */
  isBusy?: boolean;
}

function cancelEscape(details: Dialog.Root.ChangeEventDetails, isBusy: boolean): boolean {
  if (!isBusy || details.reason !== "escape-key") return false;
  details.cancel();
  return true;
}

const WorkContext = createContext<(isAtWork: boolean) => void>(() => {});

/** For what a dialog shows: keeps the dialog busy while something is under way. */
export function useBusyDialog(isAtWork: boolean): void {
  const report = useContext(WorkContext);
  useEffect(() => {
    report(isAtWork);
    return () => report(false);
  }, [report, isAtWork]);
}

/** Holds one dialog: its state, its handle and its popup. */
export function DialogRoot<Payload = unknown>({
  isBusy = false,
  disablePointerDismissal = false,
  onOpenChange,
  ...rest
}: Dialog.Root.Props<Payload> & BusyProps) {
  const [isAtWork, setIsAtWork] = useState(false);
  const isHeld = isBusy || isAtWork;
  return (
    <WorkContext value={setIsAtWork}>
      <Dialog.Root
        {...rest}
        disablePointerDismissal={isHeld || disablePointerDismissal}
        onOpenChange={(open, details) => {
          if (!cancelEscape(details, isHeld)) onOpenChange?.(open, details);
        }}
      />
    </WorkContext>
  );
}

/** Holds a dialog that must be answered: a press outside never closes it. */
export function AlertDialogRoot<Payload = unknown>({
  isBusy = false,
  onOpenChange,
  ...rest
}: AlertDialog.Root.Props<Payload> & BusyProps) {
  const [isAtWork, setIsAtWork] = useState(false);
  return (
    <WorkContext value={setIsAtWork}>
      <AlertDialog.Root
        {...rest}
        onOpenChange={(open, details) => {
          if (!cancelEscape(details, isBusy || isAtWork)) onOpenChange?.(open, details);
        }}
      />
    </WorkContext>
  );
}
