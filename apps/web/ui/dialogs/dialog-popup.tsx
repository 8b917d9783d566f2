import { Dialog } from "@base-ui/react/dialog";
import type { ReactNode, RefObject } from "react";
import { joinClasses } from "../class-names.ts";
import { useUiEnvironment } from "../ui-environment.tsx";
import { Backdrop } from "./backdrop.tsx";
import { DialogHeader } from "./dialog-parts.tsx";
import styles from "./dialog-popup.module.css";

export interface DialogPopupProps {
  title?: ReactNode;
  children?: ReactNode;
  className?: string;
  /** Names a dialog that shows no title. */
  "aria-label"?: string;
  /**
   * Takes the focus when the dialog opens; the first control when left out. A function places the focus
   * itself, and answers true where it leaves that to the dialog.
   */
  initialFocus?: HTMLElement | RefObject<HTMLElement | null> | (() => boolean);
  /** The greatest width: 420, 560 or 768 px. */
  size?: "small" | "medium" | "large";
  /** A window over the dimmed page, the whole window, or a short notice while code is fetched. */
  presentation?: "windowed" | "fullscreen" | "loading";
}

/** The frame of a dialog. Inside a dialog root and its portal. */
export function DialogPopup({
  title,
  children,
  className,
  initialFocus,
  size = "large",
  presentation = "windowed",
  ...rest
}: DialogPopupProps) {
  const { ModalLayer, onShortcutKeyDown } = useUiEnvironment();
  return (
    <>
      {presentation === "windowed" && <Backdrop forceRender />}
      <Dialog.Viewport className={styles.viewport} data-presentation={presentation}>
        <ModalLayer>
          <Dialog.Popup
            className={joinClasses(styles.popup, className)}
            data-size={size}
            data-presentation={presentation}
            initialFocus={initialFocus instanceof HTMLElement ? () => initialFocus : initialFocus}
            onKeyDown={onShortcutKeyDown}
            {...rest}
          >
            {title && <DialogHeader>{title}</DialogHeader>}
            {children}
          </Dialog.Popup>
        </ModalLayer>
      </Dialog.Viewport>
    </>
  );
}

/** A dialog's frame that brings its own portal. */
export function PortalDialogPopup(props: DialogPopupProps) {
  return (
    <Dialog.Portal>
      <DialogPopup {...props} />
    </Dialog.Portal>
  );
}
