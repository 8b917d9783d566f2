import { t } from "@sievelab/translations";
import { type ReactNode, useState } from "react";
import { useActiveRegex } from "../../store/index.ts";
import { EmptyState, ErrorBoundary } from "../../ui/index.ts";
import styles from "./section-body.module.css";

/**
 * Holds the content of a section. One that breaks over a pattern leaves the rest of the page alone,
 * and is tried again with the next pattern.
 */
export function SectionBody({ children }: { children: ReactNode }) {
  const regex = useActiveRegex();
  const [attempt, setAttempt] = useState({ number: 0, regex, hasFailed: false });
  if (attempt.hasFailed && attempt.regex !== regex) {
    setAttempt({ number: attempt.number + 1, regex, hasFailed: false });
  }
  return (
    <div className={styles.body}>
      <ErrorBoundary
        key={attempt.number}
        fallback={() => (
          <EmptyState isError>{t("This section cannot show the present pattern.")}</EmptyState>
        )}
        onError={() => setAttempt({ ...attempt, regex, hasFailed: true })}
      >
        {children}
      </ErrorBoundary>
    </div>
  );
}
