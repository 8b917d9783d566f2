import { Dialog } from "@base-ui/react/dialog";
import { Toast } from "@base-ui/react/toast";
import { t } from "@sievelab/translations";
import { type ComponentType, type ReactElement, Suspense, useRef } from "react";
import { Spinner } from "../indicators/spinner.tsx";
import { ErrorBoundary } from "../lazy/error-boundary.tsx";
import { useLazyComponent } from "../lazy/use-lazy-component.ts";
import { DialogPopup } from "./dialog-popup.tsx";
import { DialogRoot } from "./dialog-root.tsx";

type RootProps<Payload> = Dialog.Root.Props<Payload>;

export interface LazyDialogProps<Props extends object>
  extends Pick<RootProps<Props>, "handle" | "open" | "onOpenChange"> {
  isBusy?: boolean;
  /** Fetches the popup's code. Must be the same function each time: the code is kept by it. */
  loadPopup: () => Promise<ComponentType<Props>>;
  /** The popup's properties when the dialog is opened without a payload. */
  popupProps?: Props;
  /** Opens the dialog when it is pressed. */
  trigger?: ReactElement;
  triggerDisabled?: boolean;
}

function DialogLoadingPopup() {
  return (
    <DialogPopup presentation="loading" aria-label={t("Opening...")}>
      <Spinner size="small" aria-hidden />
      {t("Opening...")}
    </DialogPopup>
  );
}

function LazyDialogContent<Props extends object>({
  loadPopup,
  popupProps,
  onError,
}: {
  loadPopup: LazyDialogProps<Props>["loadPopup"];
  popupProps: Props;
  onError: () => void;
}) {
  const { LazyComponent } = useLazyComponent(loadPopup);
  return (
    <ErrorBoundary fallback={() => <DialogLoadingPopup />} onError={onError}>
      <Suspense fallback={<DialogLoadingPopup />}>
        <LazyComponent {...popupProps} />
      </Suspense>
    </ErrorBoundary>
  );
}

/**
 * A dialog whose popup is fetched when it is first opened. Its payload, when there is one, holds the
 * popup's properties.
 */
export function LazyDialog<Props extends object>({
  loadPopup,
  popupProps,
  trigger,
  triggerDisabled,
  ...rest
}: LazyDialogProps<Props>) {
  const actions = useRef<Dialog.Root.Actions>(null);
  const toasts = Toast.useToastManager();

  function handleError() {
    actions.current?.close();
    toasts.add({ type: "error", description: t("Unable to open this dialog. Try again.") });
  }

  return (
    <DialogRoot<Props> {...rest} actionsRef={actions}>
      {({ payload }) => (
        <>
          {trigger && <Dialog.Trigger disabled={triggerDisabled} render={trigger} />}
          <Dialog.Portal>
            <LazyDialogContent
              loadPopup={loadPopup}
              popupProps={payload ?? popupProps ?? ({} as Props)}
              onError={handleError}
            />
          </Dialog.Portal>
        </>
      )}
    </DialogRoot>
  );
}
