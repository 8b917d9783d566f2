/*
 * Draws the small marks that stand beside a name: a label around any content, and a sign for
 * something unseen, which is either a bare dot or that same label with a translated word.
 */
import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./badge.module.css";

interface BadgeProps {
  variant?: "count" | "new" | "success";
  className?: string;
  children: ReactNode;
}

/** A word or a number beside a name. */
export function Badge({ variant = "count", className, children }: BadgeProps) {
  return (
    <span className={joinClasses(styles.badge, className)} data-variant={variant}>
      {children}
    </span>
  );
}

interface NewIndicatorProps {
  visible: boolean;
  variant?: "dot" | "badge";
  className?: string;
}

/** Points out what the user has not seen yet. */
export function NewIndicator({ visible, variant = "dot", className }: NewIndicatorProps) {
  if (!visible) return null;
  if (variant === "dot") return <span className={joinClasses(styles.dot, className)} />;
  // `Badge` joins `className` to its own class, so callers can place either form alike.
  return (
    <Badge variant="new" className={className}>
      {t("New")}
    </Badge>
  );
}
