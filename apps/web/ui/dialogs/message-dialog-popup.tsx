/*
 * Puts a title, a body and a footer into a frame that brings its own portal, so it can stand
 * directly inside a dialog root, which holds the open state.
 */
import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { Button } from "../buttons/button.tsx";
import type { ButtonColor } from "../buttons/button-content.tsx";
import { DialogBody, DialogFooter } from "./dialog-parts.tsx";
import styles from "./dialog-popup.module.css";
import { type DialogPopupProps, PortalDialogPopup } from "./dialog-popup.tsx";

interface MessageDialogPopupProps {
  /**
   * Must not be empty: the frame leaves out its header for an empty string, and with it the
   * dialog's name.
   */
  title: ReactNode;
  children?: ReactNode;
  /** Stands before the button that closes the dialog. */
  action?: ReactNode;
  closeText?: string;
  closeColor?: ButtonColor;
  /**
   * Left out, it is "medium", 560 px wide, and not the frame's own default of "large".
   */
  size?: DialogPopupProps["size"];
}

/** Something to read and close. */
export function MessageDialogPopup({
  title,
  children,
  action,
  closeText = t("Close"),
  closeColor = "primary",
  size = "medium",
}: MessageDialogPopupProps) {
  return (
    <PortalDialogPopup title={title} size={size} className={styles.message}>
      <DialogBody>{children}</DialogBody>
      <DialogFooter>
        {action}
        <Dialog.Close render={<Button text={closeText} color={closeColor} />} />
      </DialogFooter>
    </PortalDialogPopup>
  );
}
