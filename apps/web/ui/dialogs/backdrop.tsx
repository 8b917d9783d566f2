import { Dialog } from "@base-ui/react/dialog";
import { joinClasses } from "../class-names.ts";
import styles from "./backdrop.module.css";

/** Dims the window behind a dialog or a drawer, and gets lighter while the drawer is swiped away. */
export function Backdrop({
  className,
  ...rest
}: Omit<Dialog.Backdrop.Props, "className"> & { className?: string }) {
  return <Dialog.Backdrop className={joinClasses(styles.backdrop, className)} {...rest} />;
}
