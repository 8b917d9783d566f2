import { t } from "@sievelab/translations";
import { Suspense } from "react";
import { Button } from "../buttons/button.tsx";
import { joinClasses } from "../class-names.ts";
import { Spinner } from "../indicators/spinner.tsx";
import { EmptyState } from "../notices/empty-state.tsx";
import { SectionHeading } from "../text/section-heading.tsx";
import { useUiEnvironment } from "../ui-environment.tsx";
import { ErrorBoundary } from "./error-boundary.tsx";
import styles from "./lazy-panel.module.css";
import { type ComponentLoader, useLazyComponent } from "./use-lazy-component.ts";

interface LazyPanelProps<Props extends object> {
  /** Fetches the component's code. Must be the same function each time: the code is kept by it. */
  load: ComponentLoader<Props>;
  componentProps: Props;
  /** Stands as a heading over the notices, for panels that bring their own. */
  label?: string;
  errorText?: string;
  loadingText?: string;
  className?: string;
  /** For what stands beneath the heading. */
  contentClassName?: string;
}

/** Shows a component whose code is fetched now, and offers to try again when that fails. */
export function LazyPanel<Props extends object>({
  load,
  componentProps,
  label,
  errorText = t(
    "An error occurred while trying to load the resource, please refresh and try again",
  ),
  loadingText = t("Loading, please wait..."),
  className,
  contentClassName,
}: LazyPanelProps<Props>) {
  const { reloadPage } = useUiEnvironment();
  const { LazyComponent, isLoadError, retryAttempt, retry } = useLazyComponent(load);

  const heading = label && <SectionHeading text={label} className={styles.heading} />;
  const loadingStatus = (
    <div className={joinClasses(styles.panel, className)}>
      {heading}
      <div role="status" className={joinClasses(styles.loading, contentClassName)}>
        <Spinner size="small" aria-hidden />
        {loadingText}
      </div>
    </div>
  );
  const renderError = (error: unknown) => (
    <div className={joinClasses(styles.panel, className)}>
      {heading}
      <EmptyState
        isError
        className={contentClassName}
        actions={
          isLoadError(error) && (
            <>
              <Button variant="ghost" text={t("Retry")} onClick={retry} />
              {retryAttempt > 0 && (
                <Button variant="ghost" text={t("Reload page")} onClick={reloadPage} />
              )}
            </>
          )
        }
      >
        {errorText}
      </EmptyState>
    </div>
  );

  return (
    <ErrorBoundary key={retryAttempt} fallback={renderError}>
      <Suspense fallback={loadingStatus}>
        <LazyComponent {...componentProps} />
      </Suspense>
    </ErrorBoundary>
  );
}
