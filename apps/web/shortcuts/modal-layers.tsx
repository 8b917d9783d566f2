import { type ReactNode, useLayoutEffect } from "react";
import { createPageValue, usePageValue } from "../page/index.ts";
import { ShortcutBoundary } from "./shortcut-boundary.tsx";

const isAnyOpen = createPageValue(false);
let openCount = 0;

function addToCount(change: 1 | -1): void {
  openCount += change;
  isAnyOpen.set(openCount > 0);
}

/** Tells whether a dialog or the like stands before the page. */
export const isModalLayerOpen = isAnyOpen.get;

/** Calls the listener when the answer of `isModalLayerOpen` changes. */
export const subscribeModalLayers = isAnyOpen.subscribe;

/** The answer of `isModalLayerOpen`, live. */
export function useModalLayerOpen(): boolean {
  return usePageValue(isAnyOpen);
}

/** Stands around what is open before the page: the page knows of it, and its shortcuts rest. */
export function ModalLayer({ children }: { children: ReactNode }) {
  useLayoutEffect(() => {
    addToCount(1);
    return () => addToCount(-1);
  }, []);
  return <ShortcutBoundary>{children}</ShortcutBoundary>;
}
