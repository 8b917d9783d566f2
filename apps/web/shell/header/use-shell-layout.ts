import type { ShellLayer } from "@sievelab/schemas";
import { type RefObject, useLayoutEffect, useSyncExternalStore } from "react";
import { appEvents, getDesktopRuntime } from "../../page/index.ts";
import { isLoadingScreenShown } from "../start/loading-screen.ts";

function subscribeToLoadingScreen(listener: () => void): () => void {
  appEvents.on("splash:hidden", listener);
  return () => {
    appEvents.off("splash:hidden", listener);
  };
}

/** Whether the loading screen still covers the window. */
export function useLoadingScreenShown(): boolean {
  return useSyncExternalStore(subscribeToLoadingScreen, isLoadingScreenShown);
}

/** Tells the shell how much room the header takes and whether the page must cover the tabs. */
export function useShellLayout(header: RefObject<HTMLElement | null>, layer: ShellLayer): void {
  useLayoutEffect(() => {
    const element = header.current;
    if (!element) return;
    const send = () => getDesktopRuntime().setShellLayout(element.offsetHeight, layer);
    send();
    const observer = new ResizeObserver(send);
    // Counted in pixels of the screen, the size changes with the zoom too.
    observer.observe(element, { box: "device-pixel-content-box" });
    return () => observer.disconnect();
  }, [header, layer]);
}
