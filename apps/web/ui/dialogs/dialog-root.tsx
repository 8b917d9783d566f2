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

type Work = "opening" | "busy" | null;

const WorkContext = createContext<(work: Work) => void>(() => {});

/** For what a dialog shows: keeps the dialog busy while something is under way. */
export function useBusyDialog(isAtWork: boolean): void {
  useDialogWork(isAtWork ? "busy" : null);
}

/** For what a dialog shows until it has come: the second click of two closes nothing, Escape does. */
export function useOpeningDialog(): void {
  useDialogWork("opening");
}

function useDialogWork(work: Work): void {
  const report = useContext(WorkContext);
  useEffect(() => {
    report(work);
    return () => report(null);
  }, [report, work]);
}

/** Holds one dialog: its state, its handle and its popup. */
export function DialogRoot<Payload = unknown>({
  isBusy = false,
  disablePointerDismissal = false,
  onOpenChange,
  ...rest
}: Dialog.Root.Props<Payload> & BusyProps) {
  const [work, setWork] = useState<Work>(null);
  return (
    <WorkContext value={setWork}>
      <Dialog.Root
        {...rest}
        disablePointerDismissal={isBusy || work !== null || disablePointerDismissal}
        onOpenChange={(open, details) => {
          if (!cancelEscape(details, isBusy || work === "busy")) onOpenChange?.(open, details);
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
  const [work, setWork] = useState<Work>(null);
  return (
    <WorkContext value={setWork}>
      <AlertDialog.Root
        {...rest}
        onOpenChange={(open, details) => {
          if (!cancelEscape(details, isBusy || work === "busy")) onOpenChange?.(open, details);
        }}
      />
    </WorkContext>
  );
}
