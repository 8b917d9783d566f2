import type { ReactNode } from "react";
import { RetryButton } from "../buttons/retry-button.tsx";
import { LoadingOverlay } from "../indicators/loading-overlay.tsx";
import { Callout } from "./callout.tsx";
import { EmptyState } from "./empty-state.tsx";
import { useRetry } from "./use-retry.ts";

interface QueryStateProps {
  /** A request, as its hook gives it. */
  query: { currentData?: unknown; error?: unknown; isFetching: boolean; refetch: () => unknown };
  /** Says that the request failed. */
  problem: string;
  /** Something is in sight already, such as an earlier answer: a failure takes little room then. */
  hasContent?: boolean;
  /** Places the failure beside the content. */
  className?: string;
  /** What else can be done after a failure. */
  actions?: ReactNode;
  /** Stands here once there is an answer. */
  children?: ReactNode;
}

/** What the server refuses, it would refuse again. */
function isRefusal(error: unknown): boolean {
  const { status } = Object(error);
  return status >= 400 && status < 500;
}

/**
 * Tells that a request is under way, or that it failed and can be repeated. After an outage it repeats
 * itself.
 */
export function QueryState({
  query: { currentData, error, isFetching, refetch },
  problem,
  hasContent = false,
  className,
  actions,
  children,
}: QueryStateProps) {
  useRetry(Boolean(error) && !isFetching && !isRefusal(error), refetch);
  if (error) {
    const retry = (
      <>
        <RetryButton
          variant={hasContent ? "text" : "ghost"}
          loading={isFetching}
          onRetry={refetch}
        />
        {actions}
      </>
    );
    return hasContent ? (
      <Callout className={className} actions={retry}>
        {problem}
      </Callout>
    ) : (
      <EmptyState isError actions={retry}>
        {problem}
      </EmptyState>
    );
  }
  return currentData ? children : <LoadingOverlay isVisible={isFetching} />;
}
