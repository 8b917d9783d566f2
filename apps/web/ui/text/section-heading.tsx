import { Separator } from "@base-ui/react/separator";
import type { ComponentProps } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./section-heading.module.css";

interface SectionHeadingProps extends ComponentProps<"h2"> {
  text: string;
  /** False cuts a long text at the end of its one line. */
  wrap?: boolean;
}

/** The heading of a section, with room for controls at its end. */
export function SectionHeading({
  text,
  className,
  children,
  wrap = true,
  ...rest
}: SectionHeadingProps) {
  return (
    <h2 className={joinClasses(styles.heading, className)} data-wrap={wrap || undefined} {...rest}>
      <span className={styles.text}>{text}</span>
      {children}
    </h2>
  );
}

/** A line between two parts of one thing. */
export function Divider() {
  return <Separator className={styles.divider} />;
}
