import type { EditorView } from "@codemirror/view";
import { type RefObject, useLayoutEffect } from "react";
import { placeList } from "./place-list.ts";

/** Keeps the list beside the cursor, whatever scrolls, and out of sight while the cursor is. */
export function useListPlacement(view: EditorView, popup: RefObject<HTMLElement | null>): void {
  const place = () => {
    const element = popup.current;
    if (!element) return;
    const { offsetWidth: width, offsetHeight: height } = element;
    const cursor = view.coordsAtPos(view.state.selection.main.head);
    const { clientWidth, clientHeight } = document.documentElement;
    const position = placeList(
      cursor,
      { width, height },
      { width: clientWidth, height: clientHeight },
    );
    element.style.visibility = position ? "" : "hidden";
    element.style.left = `${position?.left ?? 0}px`;
    element.style.top = `${position?.top ?? 0}px`;
  };
  // Each drawing may have changed the size of the list or moved the cursor.
  useLayoutEffect(place);
  useLayoutEffect(() => {
    window.addEventListener("resize", place);
    window.addEventListener("scroll", place, { capture: true, passive: true });
    return () => {
      window.removeEventListener("resize", place);
      window.removeEventListener("scroll", place, { capture: true });
    };
  });
}
