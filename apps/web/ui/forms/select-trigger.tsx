import { ChevronDown } from "lucide-react";
import type { ComponentProps } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./select.module.css";

/** How the button of a select looks. */
export interface SelectTriggerLook {
  "aria-label"?: string;
  className?: string;
  /** "action" takes the accent colour. */
  color?: "inherit" | "action";
  /** A field of its own, a word in a line of text, or bare until the pointer is on it. */
  variant?: "surface" | "inline" | "ghost";
}

/** The button that shows what is chosen and opens the list; the `render` of the primitives' triggers. */
export function SelectTrigger({
  className,
  children,
  color = "inherit",
  variant = "surface",
  ...rest
}: SelectTriggerLook & Omit<ComponentProps<"button">, keyof SelectTriggerLook>) {
  return (
    <button
      type="button"
      className={joinClasses(styles.trigger, className)}
      data-color={color}
      data-variant={variant}
      {...rest}
    >
      <span className={styles.value}>{children}</span>
      <ChevronDown className={styles.chevron} />
    </button>
  );
}
