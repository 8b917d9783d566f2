import { useEffect } from "react";
import { getDesktopRuntime } from "../../page/index.ts";

/** Whoever uses the header with the pointer goes on typing in the tab, after a menu or a drag too. */
export function useFocusReturn(): void {
  useEffect(() => {
    const listeners = new AbortController();
    function handleRelease({ pointerType }: PointerEvent): void {
      // A key that presses a button has no pointer.
      if (pointerType === "") return;
      // What the press itself does comes first, such as to open a menu.
      setTimeout(getDesktopRuntime().returnFocus);
    }
    // A drag ends without a click, and a touch takes the focus only with the click after it.
    for (const type of ["pointerup", "click"] as const) {
      window.addEventListener(type, handleRelease, { capture: true, signal: listeners.signal });
    }
    return () => listeners.abort();
  }, []);
}
