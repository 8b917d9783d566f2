import type { ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import { PopoverSurface } from "../tooltips/popover-surface.tsx";
import styles from "./chart-panel.module.css";

interface ChartPanelProps {
  title?: ReactNode;
  className?: string;
  children: ReactNode;
}

/** The card that the tooltip of a chart shows. */
export function ChartPanel({ title, className, children }: ChartPanelProps) {
  return (
    <PopoverSurface className={joinClasses(styles.panel, className)}>
      {title && <strong>{title}</strong>}
      {children}
    </PopoverSurface>
  );
}

interface StatTileProps {
  /** That of the series in the chart. */
  color?: string;
  label: ReactNode;
  value: ReactNode;
  className?: string;
}

/** One value in the tooltip of a chart. */
export function StatTile({ color, label, value, className }: StatTileProps) {
  return (
    <div className={joinClasses(styles.row, className)}>
      {color && <span className={styles.dot} style={{ background: color }} />}
      <span className={styles.label}>{label}</span>
      <strong>{value}</strong>
    </div>
  );
}
