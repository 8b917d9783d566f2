/*
 * Renders one line of a check's outcome, with an icon and a `data-tone` for the stylesheet, both
 * by tone.
 */
import { Check, CircleAlert, Info } from "lucide-react";
import type { ReactNode } from "react";
import styles from "./check-line.module.css";

type Tone = "success" | "error" | "info";

/**
 * Needs an entry for each `Tone`: `CheckLine` has no fallback icon.
 */
const icons = { success: Check, error: CircleAlert, info: Info };

/** One thing that came out of trying a proposal. */
export function CheckLine({ tone, children }: { tone: Tone; children: ReactNode }) {
  const Icon = icons[tone];
  return (
    <p className={styles.line} data-tone={tone}>
      <Icon />
      <span>{children}</span>
    </p>
  );
}
