import { type ComponentType, type ReactNode, Suspense, useState } from "react";
import { ErrorBoundary } from "./error-boundary.tsx";
import { type ComponentLoader, useLazyComponent } from "./use-lazy-component.ts";

interface LateComponentOptions {
  /** Stands in its place until it comes. */
  loading?: ReactNode;
  /** Stands in its place when it fails; left out, what is around it tells. */
  failure?: ReactNode;
  /** When to fetch the code ahead: what holds the component then opens with it. */
  fetchAfter?: Promise<unknown>;
}

/**
 * Makes a component whose code is fetched when it is first shown. For what nobody waits for: `LazyPanel`
 * and `LazyDialog` say that they load, and offer to try again.
 */
export function createLateComponent<Props extends object>(
  load: ComponentLoader<Props>,
  { loading, failure, fetchAfter }: LateComponentOptions = {},
): ComponentType<Props> {
  let fetched: ComponentType<Props> | null = null;
  fetchAfter?.then(load).then(
    (component) => {
      fetched = component;
    },
    () => {}, // It is fetched again when it is shown.
  );

  // biome-ignore lint/correctness/noComponentHookFactories: modules make theirs once, as with `lazy`
  return function LateComponent(props: Props) {
    const [FetchedComponent] = useState(() => fetched);
    const { LazyComponent } = useLazyComponent(load);
    if (FetchedComponent) return <FetchedComponent {...props} />;
    const content = (
      <Suspense fallback={loading}>
        <LazyComponent {...props} />
      </Suspense>
    );
    return failure ? <ErrorBoundary fallback={() => failure}>{content}</ErrorBoundary> : content;
  };
}
