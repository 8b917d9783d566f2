import type { ComponentProps } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./generated-text.module.css";

/** A long text that a tool has made: all white space counts, and it scrolls in its plate. */
export function GeneratedText({ className, ...rest }: ComponentProps<"pre">) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: by keyboard it scrolls only with the focus
    <pre className={joinClasses(styles.text, className)} tabIndex={0} {...rest} />
  );
}
