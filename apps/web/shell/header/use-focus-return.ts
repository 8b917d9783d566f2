import { type RefObject, useEffect } from "react";
import { getDesktopRuntime } from "../../page/index.ts";

/** Whoever uses the header with the pointer goes on typing in the tab, after a menu too. */
export function useFocusReturn(header: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const element = header.current;
    if (!element) return;
    const listeners = new AbortController();
    function handlePress({ pointerType, button }: PointerEvent): void {
      // A key that presses a button has no pointer, one that opens a menu no button.
      if (pointerType === "" || button < 0) return;
      // What the press itself does comes first, such as to open a menu.
      setTimeout(getDesktopRuntime().returnFocus);
    }
    for (const type of ["click", "contextmenu"] as const) {
      element.addEventListener(type, handlePress, { capture: true, signal: listeners.signal });
    }
    return () => listeners.abort();
  }, [header]);
}
