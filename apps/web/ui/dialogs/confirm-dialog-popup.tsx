import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { type ReactNode, useRef } from "react";
import { Button } from "../buttons/button.tsx";
import { joinClasses } from "../class-names.ts";
import { useUiEnvironment } from "../ui-environment.tsx";
import { Backdrop } from "./backdrop.tsx";
import { DialogFooter, DialogTitleBar } from "./dialog-parts.tsx";
import styles from "./dialog-popup.module.css";

export interface ConfirmDialogPopupProps {
  title: ReactNode;
  children?: ReactNode;
  onConfirmClick: () => void;
  confirmText?: string;
  closeText?: string;
  /** Closes on the confirming click; otherwise the caller does when its work is done. */
  closeOnConfirm?: boolean;
  isDanger?: boolean;
  isLoading?: boolean;
  isConfirmDisabled?: boolean;
  /** Finds what takes the focus afterwards; null stands for what had it before. */
  finalFocus?: () => HTMLElement | null;
}

/** One short question with two answers; the focus starts on the harmless one. */
export function ConfirmDialogPopup({
  title,
  children,
  onConfirmClick,
  confirmText = t("Ok"),
  closeText = t("Cancel"),
  closeOnConfirm = false,
  isDanger = false,
  isLoading = false,
  isConfirmDisabled = false,
  finalFocus,
}: ConfirmDialogPopupProps) {
  const { ModalLayer } = useUiEnvironment();
  const cancelButton = useRef<HTMLButtonElement>(null);
  const confirmButton = (
    <Button
      text={confirmText}
      color={isDanger ? "danger" : "primary"}
      disabled={isConfirmDisabled}
      loading={isLoading}
      onClick={onConfirmClick}
    />
  );
  return (
    <>
      <Backdrop forceRender />
      <Dialog.Viewport className={styles.viewport}>
        <ModalLayer>
          <Dialog.Popup
            className={joinClasses(styles.popup, styles.confirm)}
            data-size="small"
            initialFocus={() => {
              // Enter presses it, so it shows that it has the focus, also after a click or Ctrl+V.
              cancelButton.current?.focus({ focusVisible: true });
              return false;
            }}
            finalFocus={finalFocus}
          >
            <DialogTitleBar>{title}</DialogTitleBar>
            <Dialog.Description className={styles.question} render={<div />}>
              {children}
            </Dialog.Description>
            <DialogFooter>
              {closeOnConfirm ? <Dialog.Close render={confirmButton} /> : confirmButton}
              <Dialog.Close
                ref={cancelButton}
                disabled={isLoading}
                render={<Button text={closeText} />}
              />
            </DialogFooter>
          </Dialog.Popup>
        </ModalLayer>
      </Dialog.Viewport>
    </>
  );
}

/** A question that brings its own portal. */
export function PortalConfirmDialogPopup(props: ConfirmDialogPopupProps) {
  return (
    <Dialog.Portal>
      <ConfirmDialogPopup {...props} />
    </Dialog.Portal>
  );
}
