import { type RefObject, useEffect } from "react";
import { getDesktopRuntime } from "../../page/index.ts";

/** Whoever clicks into the header goes on typing in the tab, unless the click has opened a menu. */
export function useFocusReturn(header: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    function returnFocus({ detail, target }: MouseEvent): void {
      const isPointer = detail > 0;
      if (!isPointer || !(target instanceof Element) || !header.current?.contains(target)) return;
      if (!target.closest("[aria-haspopup]")) getDesktopRuntime().returnFocus();
    }
    // Out here it comes after what the click itself has done.
    document.addEventListener("click", returnFocus);
    return () => document.removeEventListener("click", returnFocus);
  }, [header]);
}
