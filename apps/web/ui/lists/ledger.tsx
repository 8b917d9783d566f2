import type { ComponentProps, ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./ledger.module.css";

interface LedgerProps {
  title: string;
  /** Stands beside the title. */
  titleEnd?: ReactNode;
  /** Stands over the column on the right. */
  headerEnd?: ReactNode;
  /** Sets `--ledger-columns`, the columns of the header and of every row. */
  className?: string;
  /** The part that scrolls: rows and what stands between and beneath them. */
  children: ReactNode;
}

/**
 * A page with many things of one kind. What a thing is stands on the left of its row, what it says on
 * the right: titles are read down one line, texts and patterns down another.
 */
export function Ledger({ title, titleEnd, headerEnd, className, children }: LedgerProps) {
  return (
    <main className={joinClasses(styles.ledger, className)}>
      <header className={styles.header}>
        <div className={styles.title}>
          <h1>{title}</h1>
          {titleEnd}
        </div>
        {headerEnd}
      </header>
      {children}
    </main>
  );
}

/** The rows, and whatever else scrolls with them. */
export function LedgerBody({ className, ...rest }: ComponentProps<"div">) {
  return <div className={joinClasses(styles.body, className)} {...rest} />;
}

/** One thing, between hairlines. */
export function LedgerRow({ className, ...rest }: ComponentProps<"li">) {
  return <li className={joinClasses(styles.row, className)} {...rest} />;
}
