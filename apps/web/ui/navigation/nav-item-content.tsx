import { ChevronRight } from "lucide-react";
import type { ReactElement, ReactNode } from "react";
import { SpinnerIcon } from "../indicators/spinner.tsx";
import styles from "./nav-item.module.css";

/** What the rows of a navigation list have in common. */
export interface NavItemLook {
  children?: ReactNode;
  className?: string;
  disabled?: boolean;
  /** Says why the entry cannot be used. */
  disabledTooltip?: string;
  endAdornment?: ReactNode;
  icon?: ReactElement;
  loading?: boolean;
  tone?: "accent" | "danger" | "warning";
}

/** Icon, label, and something at the end. */
export function NavItemContent({
  children,
  icon,
  loading = false,
  endAdornment,
  submenu = false,
}: Pick<NavItemLook, "children" | "icon" | "loading" | "endAdornment"> & { submenu?: boolean }) {
  return (
    <>
      {(loading || icon) && <span className={styles.icon}>{loading ? <SpinnerIcon /> : icon}</span>}
      <span className={styles.label}>{children}</span>
      {(endAdornment || submenu) && (
        <span className={styles.end}>
          {endAdornment}
          {submenu && <ChevronRight className={styles.submenu} />}
        </span>
      )}
    </>
  );
}
