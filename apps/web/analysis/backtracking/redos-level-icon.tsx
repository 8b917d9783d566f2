/*
 * Picks the shield for a level: a check mark for "none", an alert for all others, with level and
 * incompleteness passed on as data attributes.
 */
import { ShieldAlert, ShieldCheck } from "lucide-react";
import styles from "./redos-level-icon.module.css";
import type { RedosLevel } from "./redos-summary.ts";

/** A shield in the colour of what was found. */
export function RedosLevelIcon({
  level,
  isIncomplete = false,
}: {
  level: RedosLevel;
  isIncomplete?: boolean;
}) {
  const Icon = level === "none" ? ShieldCheck : ShieldAlert;
  // React would write false as the text "false", so undefined is used to leave the attribute out.
  return (
    <Icon className={styles.icon} data-level={level} data-incomplete={isIncomplete || undefined} />
  );
}
