/*
 * Gives its children a boundary path one symbol longer than the path around it, and registers its
 * bindings as an exclusive scope at that path. Nested boundaries thus extend the path from the
 * outermost inwards.
 */
import { type ReactNode, useMemo, useState } from "react";
import type { ShortcutBinding } from "./shortcut-registry.ts";
import { BoundaryPathContext, useShortcutBoundaryPath, useShortcutScope } from "./use-shortcuts.ts";

interface ShortcutBoundaryProps {
  bindings?: readonly ShortcutBinding[];
  enabled?: boolean;
  children: ReactNode;
}

/**
 * One shared array keeps the default the same reference from render to render.
 */
const noBindings: readonly ShortcutBinding[] = [];

/** Hides the shortcuts of everything outside it, as a dialog does with the page behind it. */
export function ShortcutBoundary({
  bindings = noBindings,
  enabled = true,
  children,
}: ShortcutBoundaryProps) {
  const outerPath = useShortcutBoundaryPath();
  const [boundary] = useState(() => Symbol("shortcut boundary"));
  const path = useMemo(() => [...outerPath, boundary], [outerPath, boundary]);
  useShortcutScope(bindings, path, "exclusive", enabled);
  return <BoundaryPathContext value={path}>{children}</BoundaryPathContext>;
}
