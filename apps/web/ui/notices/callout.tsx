import type { ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./callout.module.css";
import { type Tone, ToneIcon } from "./tone-icon.tsx";

interface CalloutProps {
  children: ReactNode;
  className?: string;
  tone?: Tone;
  /** Controls in a row beneath the text. */
  actions?: ReactNode;
  /** The text is told of elsewhere, or is nothing new. */
  isQuiet?: boolean;
}

/** A notice that stands in the page, beside what it is about. */
export function Callout({
  children,
  className,
  tone = "error",
  actions,
  isQuiet = false,
}: CalloutProps) {
  const role = tone === "error" ? "alert" : "status";
  return (
    <div
      role={isQuiet ? undefined : role}
      className={joinClasses(styles.callout, className)}
      data-tone={tone}
    >
      <ToneIcon tone={tone} />
      <div className={styles.content}>
        {children}
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
    </div>
  );
}
