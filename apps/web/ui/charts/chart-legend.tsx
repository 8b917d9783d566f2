/*
 * Draws a chart's legend as a row of coloured markers with labels. The colour is set inline
 * because the caller passes it, while the stylesheet tells lines from bars by `data-kind`.
 */
import type { ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./chart-legend.module.css";

/** The row beneath a chart that says which series is which. */
export function ChartFrame({ children, className }: { children: ReactNode; className?: string }) {
  return <div className={joinClasses(styles.legend, className)}>{children}</div>;
}

interface ChartLegendItemProps {
  label: ReactNode;
  color: string;
  kind?: "line" | "bar";
}

export function ChartLegendItem({ label, color, kind = "line" }: ChartLegendItemProps) {
  return (
    <span className={styles.item}>
      <span className={styles.marker} data-kind={kind} style={{ background: color }} />
      {label}
    </span>
  );
}
