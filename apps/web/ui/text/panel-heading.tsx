import type { ReactNode } from "react";
import styles from "./panel-heading.module.css";

interface PanelHeadingProps {
  id?: string;
  text: string;
  /** Facts and controls at the end of the line. */
  children?: ReactNode;
}

/** The first line of a panel of the editor; those of neighbours stand on one line. */
export function PanelHeading({ id, text, children }: PanelHeadingProps) {
  return (
    <div className={styles.heading}>
      <h2 id={id}>{text}</h2>
      {children}
    </div>
  );
}
