import type { ReactNode } from "react";
import { DialogFooter } from "./dialog-parts.tsx";
import { DialogPopup, type DialogPopupProps } from "./dialog-popup.tsx";
import styles from "./fullscreen-dialog-layout.module.css";

interface FullscreenDialogLayoutProps extends Pick<DialogPopupProps, "initialFocus"> {
  /** Names the dialog; it is not shown. */
  title: string;
  children: ReactNode;
  /** What the tool works with, at the start of the toolbar. */
  toolbarControls?: ReactNode;
  /** What can be done with its result, at the end. */
  toolbarActions?: ReactNode;
  footerLeading?: ReactNode;
  footerActions?: ReactNode;
}

/** The frame of a tool that takes the whole window. */
export function FullscreenDialogLayout({
  title,
  initialFocus,
  children,
  toolbarControls,
  toolbarActions,
  footerLeading,
  footerActions,
}: FullscreenDialogLayoutProps) {
  return (
    <DialogPopup
      presentation="fullscreen"
      aria-label={title}
      className={styles.tool}
      initialFocus={initialFocus}
    >
      <div className={styles.plate}>
        {(toolbarControls || toolbarActions) && (
          <div className={styles.heading}>
            <div className={styles.group}>{toolbarControls}</div>
            <div className={styles.group}>{toolbarActions}</div>
          </div>
        )}
        {children}
      </div>
      <DialogFooter showCloseButton leading={footerLeading}>
        {footerActions}
      </DialogFooter>
    </DialogPopup>
  );
}
