import { t } from "@sievelab/translations";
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
const isRefusal = (status: unknown) => Number(status) >= 400 && Number(status) < 500;

/** Tells whether no server has answered, but at most what stands before it. */
const isOutage = (status: unknown) =>
  typeof status !== "number" || [502, 503, 504].includes(status);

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
  const { status } = Object(error);
  useRetry(Boolean(error) && !isFetching && !isRefusal(status), refetch);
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
        {isOutage(status) && (
          <p>{t("The server does not answer. This page opens by itself as soon as it does.")}</p>
        )}
      </EmptyState>
    );
  }
  return currentData ? children : <LoadingOverlay isVisible={isFetching} />;
}
