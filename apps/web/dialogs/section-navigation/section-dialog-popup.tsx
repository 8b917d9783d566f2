import { DialogPopup, type DialogPopupProps } from "../../ui/index.ts";
import styles from "./section-dialog-popup.module.css";

/** The frame of a dialog whose sections have a navigation: a page of its own over the whole window. */
export function SectionDialogPopup({
  children,
  ...rest
}: Pick<DialogPopupProps, "aria-label" | "children">) {
  return (
    <DialogPopup presentation="fullscreen" {...rest}>
      <div className={styles.page}>{children}</div>
    </DialogPopup>
  );
}
