import { Toast } from "@base-ui/react/toast";
import { t } from "@sievelab/translations";
import {
  type ComponentProps,
  type ComponentType,
  type ReactNode,
  Suspense,
  useEffect,
} from "react";
import { ToastActions, type ToastData } from "../toasts/toasts.tsx";
import { ErrorBoundary } from "./error-boundary.tsx";
import { LoadAgainButtons } from "./load-again-buttons.tsx";
import { type ComponentLoader, useLazyComponent } from "./use-lazy-component.ts";

interface LateComponentOptions {
  /** Stands in its place until it comes. */
  loading?: ReactNode;
  /**
   * Stands in its place when it fails; null for what nobody misses. Left out, a notice says that its code
   * didn't come and offers to try again.
   */
  failure?: ReactNode;
}

/**
 * Makes a component whose code comes late, and costs nothing around it when it doesn't come. `LazyPanel`
 * and `LazyDialog` say in their place that they load.
 */
export function createLateComponent<Props extends object>(
  load: ComponentLoader<Props>,
  { loading, failure }: LateComponentOptions = {},
): ComponentType<Props> {
  // biome-ignore lint/correctness/noComponentHookFactories: modules make theirs once, as with `lazy`
  return function LateComponent(props: Props) {
    const { LazyComponent, isLoadError, retryAttempt, retry } = useLazyComponent(load);
    const renderError = (error: unknown) => {
      if (failure !== undefined) return failure;
      // What the component itself throws is for whoever shows it.
      if (!isLoadError(error)) throw error;
      return <LoadErrorNotice retryAttempt={retryAttempt} retry={retry} />;
    };
    return (
      <ErrorBoundary key={retryAttempt} fallback={renderError}>
        <Suspense fallback={loading}>
          <LazyComponent {...props} />
        </Suspense>
      </ErrorBoundary>
    );
  };
}

/** Stands where there may be no room for words. */
function LoadErrorNotice({
  retryAttempt,
  retry,
}: Pick<ComponentProps<typeof LoadAgainButtons>, "retryAttempt" | "retry">) {
  const { add, close } = Toast.useToastManager<ToastData>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: one notice for one failure
  useEffect(() => {
    const id = add({
      type: "error",
      timeout: 0,
      description: t(
        "An error occurred while trying to load the resource, please refresh and try again",
      ),
      data: {
        actions: (
          <ToastActions>
            <LoadAgainButtons variant="text" retryAttempt={retryAttempt} retry={retry} />
          </ToastActions>
        ),
      },
    });
    return () => close(id);
  }, []);
  return null;
}
