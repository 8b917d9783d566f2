import { CircleAlert } from "lucide-react";
import type { ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import type { IconComponent } from "../icons/icon.ts";
import styles from "./empty-state.module.css";

interface EmptyStateProps {
  icon?: IconComponent;
  children?: ReactNode;
  className?: string;
  /** Controls in a row beneath the text. */
  actions?: ReactNode;
  /** Nothing is here because something failed. */
  isError?: boolean;
}

/** Fills the place of content that is not there, and says why. */
export function EmptyState({
  icon,
  children,
  className,
  actions,
  isError = false,
}: EmptyStateProps) {
  const Icon = isError ? CircleAlert : icon;
  return (
    <div
      role={isError ? "alert" : "status"}
      className={joinClasses(styles.emptyState, className)}
      data-error={isError || undefined}
    >
      {Icon && <Icon aria-hidden className={styles.icon} strokeWidth={1.25} />}
      <div className={styles.text}>{children}</div>
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  );
}
