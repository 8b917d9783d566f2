import type { ReactNode } from "react";
import styles from "./tooltip-card.module.css";

/** Rich content for a tooltip: a line that says what it is about, and a body; dark in both themes. */
export function TooltipCard({ header, children }: { header: ReactNode; children?: ReactNode }) {
  return (
    <div className={styles.card} data-theme="dark">
      <div className={styles.header}>{header}</div>
      {children}
    </div>
  );
}
