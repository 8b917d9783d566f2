import { t } from "@sievelab/translations";
import { type ReactNode, useState } from "react";
import { EmptyState, ErrorBoundary, RetryButton } from "../../ui/index.ts";

/** Keeps what breaks in one panel from taking the others with it, and lets the user start it anew. */
export function PanelBoundary({ children }: { children: ReactNode }) {
  const [attempt, setAttempt] = useState(0);
  return (
    <ErrorBoundary
      key={attempt}
      fallback={() => (
        <EmptyState isError actions={<RetryButton onRetry={() => setAttempt(attempt + 1)} />}>
          {t("This panel has stopped working.")}
        </EmptyState>
      )}
    >
      {children}
    </ErrorBoundary>
  );
}
