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
  /** The text is told of elsewhere, or is nothing new. */
  isQuiet?: boolean;
}

/** Fills the place of content that is not there, and says why. */
export function EmptyState({
  icon,
  children,
  className,
  actions,
  isError = false,
  isQuiet = false,
}: EmptyStateProps) {
  const Icon = isError ? CircleAlert : icon;
  const role = isError ? "alert" : "status";
  return (
    <div
      role={isQuiet ? undefined : role}
      className={joinClasses(styles.emptyState, className)}
      data-error={isError || undefined}
    >
      {Icon && <Icon aria-hidden className={styles.icon} strokeWidth={1.25} />}
      <div className={styles.text}>{children}</div>
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  );
}
