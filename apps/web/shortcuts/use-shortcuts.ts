import { createContext, type DependencyList, useContext, useLayoutEffect, useMemo } from "react";
import {
  type BoundaryPath,
  registerShortcuts,
  type ShortcutBinding,
  type ShortcutScopeMode,
} from "./shortcut-registry.ts";

export const BoundaryPathContext = createContext<BoundaryPath>([]);

/** The boundaries around the component. */
export function useShortcutBoundaryPath(): BoundaryPath {
  return useContext(BoundaryPathContext);
}

/** Keeps bindings active while the component is shown. */
export function useShortcutScope(
  bindings: readonly ShortcutBinding[],
  boundaryPath: BoundaryPath,
  mode: ShortcutScopeMode,
  enabled: boolean,
): void {
  // A layout effect also ends while the component is only hidden, waiting for its content.
  useLayoutEffect(
    () => (enabled ? registerShortcuts(bindings, boundaryPath, mode) : undefined),
    [bindings, boundaryPath, mode, enabled],
  );
}

/**
 * Binds shortcuts while the component is shown. The bindings are made anew when the dependencies
 * change: everything that the handlers use belongs there.
 */
export function useShortcuts(
  makeBindings: () => readonly ShortcutBinding[],
  dependencies: DependencyList,
  { enabled = true, mode = "merge" }: { enabled?: boolean; mode?: ShortcutScopeMode } = {},
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names them
  const bindings = useMemo(makeBindings, dependencies);
  useShortcutScope(bindings, useShortcutBoundaryPath(), mode, enabled);
}
