import { type DependencyList, type EffectCallback, useEffect, useRef } from "react";

/** An effect for changes only: it does not run when the component appears. */
export function useUpdateEffect(effect: EffectCallback, dependencies: DependencyList): void {
  const hasAppeared = useRef(false);
  useEffect(() => {
    if (hasAppeared.current) return effect();
    hasAppeared.current = true;
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names them
  }, dependencies);
  // A component that comes back appears anew.
  useEffect(
    () => () => {
      hasAppeared.current = false;
    },
    [],
  );
}
