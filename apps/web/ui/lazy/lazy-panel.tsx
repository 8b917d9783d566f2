import { type TextKey, t } from "@sievelab/translations";
import { type ComponentType, Suspense } from "react";
import { Spinner } from "../indicators/spinner.tsx";
import { EmptyState } from "../notices/empty-state.tsx";
import { SectionHeading } from "../text/section-heading.tsx";
import { ErrorBoundary } from "./error-boundary.tsx";
import styles from "./lazy-panel.module.css";
import { LoadAgainButtons } from "./load-again-buttons.tsx";
import { type ComponentLoader, useLazyComponent } from "./use-lazy-component.ts";

interface LazyPanelOptions {
  /** Stands as a heading over the notices, for panels that bring their own. */
  label?: TextKey;
  loadingText?: TextKey;
}

/**
 * Makes a panel whose code is fetched when it is first shown: it says that it loads, and offers to try
 * again when that fails.
 */
export function createLazyPanel<Props extends object>(
  load: ComponentLoader<Props>,
  { label, loadingText = "Loading, please wait..." }: LazyPanelOptions = {},
): ComponentType<Props> {
  // biome-ignore lint/correctness/noComponentHookFactories: modules make theirs once, as with `lazy`
  return function LazyPanel(props: Props) {
    const { LazyComponent, isLoadError, retryAttempt, retry } = useLazyComponent(load);

    const heading = label && <SectionHeading text={t(label)} className={styles.heading} />;
    const loadingStatus = (
      <div className={styles.panel}>
        {heading}
        <div role="status" className={styles.loading}>
          <Spinner size="small" aria-hidden />
          {t(loadingText)}
        </div>
      </div>
    );
    const renderError = (error: unknown) => (
      <div className={styles.panel}>
        {heading}
        <EmptyState
          isError
          actions={
            isLoadError(error) && (
              <LoadAgainButtons variant="ghost" retryAttempt={retryAttempt} retry={retry} />
            )
          }
        >
          {t("An error occurred while trying to load the resource, please refresh and try again")}
        </EmptyState>
      </div>
    );

    return (
      <ErrorBoundary key={retryAttempt} fallback={renderError}>
        <Suspense fallback={loadingStatus}>
          <LazyComponent {...props} />
        </Suspense>
      </ErrorBoundary>
    );
  };
}
