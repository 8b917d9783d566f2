import { Dialog } from "@base-ui/react/dialog";
import { Toast } from "@base-ui/react/toast";
import { t } from "@sievelab/translations";
import { type ComponentType, type ReactElement, Suspense, useRef } from "react";
import { Spinner } from "../indicators/spinner.tsx";
import { ErrorBoundary } from "../lazy/error-boundary.tsx";
import { useLazyComponent } from "../lazy/use-lazy-component.ts";
import { DialogPopup } from "./dialog-popup.tsx";
import { DialogRoot, useOpeningDialog } from "./dialog-root.tsx";

type RootProps<Payload> = Dialog.Root.Props<Payload>;

interface LazyPayloadDialogProps<Props extends object, Payload>
  extends Pick<RootProps<Payload>, "handle" | "open" | "onOpenChange" | "onOpenChangeComplete"> {
  isBusy?: boolean;
  loadPopup: LazyPopupProps<Props>["loadPopup"];
  getPopupProps: (payload: Payload | undefined) => Props;
  /** Opens the dialog when it is pressed. */
  trigger?: ReactElement;
  triggerDisabled?: boolean;
}

export interface LazyDialogProps<Props extends object>
  extends Omit<LazyPayloadDialogProps<Props, Props>, "getPopupProps"> {
  /** The popup's properties when the dialog is opened without a payload. */
  popupProps?: Props;
}

function DialogLoadingPopup() {
  useOpeningDialog();
  return (
    <DialogPopup presentation="loading" aria-label={t("Opening...")}>
      <Spinner size="small" aria-hidden />
      {t("Opening...")}
    </DialogPopup>
  );
}

interface LazyPopupProps<Props extends object> {
  /** Fetches the popup's code. Must be the same function each time: the code is kept by it. */
  loadPopup: () => Promise<ComponentType<Props>>;
  popupProps: Props;
  /** Closes the dialog around it, whose next opening tries again. */
  closeDialog: () => void;
}

/** The popup of a dialog that has a root of its own, within its portal. */
export function LazyPopup<Props extends object>({
  loadPopup,
  popupProps,
  closeDialog,
}: LazyPopupProps<Props>) {
  const { LazyComponent } = useLazyComponent(loadPopup);
  const toasts = Toast.useToastManager();
  const handleError = () => {
    closeDialog();
    toasts.add({ type: "error", description: t("Unable to open this dialog. Try again.") });
  };
  return (
    <ErrorBoundary fallback={() => <DialogLoadingPopup />} onError={handleError}>
      <Suspense fallback={<DialogLoadingPopup />}>
        <LazyComponent {...popupProps} />
      </Suspense>
    </ErrorBoundary>
  );
}

/** A dialog whose popup is fetched when it is first opened. */
export function LazyPayloadDialog<Props extends object, Payload>({
  loadPopup,
  getPopupProps,
  trigger,
  triggerDisabled,
  ...rest
}: LazyPayloadDialogProps<Props, Payload>) {
  const actions = useRef<Dialog.Root.Actions>(null);
  return (
    <DialogRoot<Payload> {...rest} actionsRef={actions}>
      {({ payload }) => (
        <>
          {trigger && <Dialog.Trigger disabled={triggerDisabled} render={trigger} />}
          <Dialog.Portal>
            <LazyPopup
              loadPopup={loadPopup}
              popupProps={getPopupProps(payload)}
              closeDialog={() => actions.current?.close()}
            />
          </Dialog.Portal>
        </>
      )}
    </DialogRoot>
  );
}

/** The same for a payload that holds the popup's properties, when there is one. */
export function LazyDialog<Props extends object>({ popupProps, ...rest }: LazyDialogProps<Props>) {
  return (
    <LazyPayloadDialog
      getPopupProps={(payload) => payload ?? popupProps ?? ({} as Props)}
      {...rest}
    />
  );
}
