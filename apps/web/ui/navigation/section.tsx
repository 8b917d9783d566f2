import type { ComponentProps, ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import { SectionHeading } from "../text/section-heading.tsx";
import styles from "./section.module.css";

interface SectionProps extends ComponentProps<"section"> {
  header?: string;
  /** Stands at the end of the heading. */
  headerAdornment?: ReactNode;
}

/** Entries of a navigation panel under one heading; without any entry nothing is shown at all. */
export function Section({ className, children, header, headerAdornment, ...rest }: SectionProps) {
  return (
    <section className={joinClasses(styles.section, className)} {...rest}>
      {header && (
        <SectionHeading text={header} wrap={false} className={styles.heading}>
          {headerAdornment}
        </SectionHeading>
      )}
      <div className={styles.body}>{children}</div>
    </section>
  );
}
