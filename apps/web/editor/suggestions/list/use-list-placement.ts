import type { EditorView } from "@codemirror/view";
import { type RefObject, useEffect, useLayoutEffect } from "react";
import { placeList } from "./place-list.ts";

/** Keeps the list beside the cursor, whatever scrolls, and out of sight while the cursor is. */
export function useListPlacement(view: EditorView, popup: RefObject<HTMLElement | null>): void {
  // After each drawing: the size of the list may have changed, or the cursor moved.
  useLayoutEffect(() => movePopup(view, popup.current));
  useEffect(() => {
    const move = () => movePopup(view, popup.current);
    window.addEventListener("resize", move);
    window.addEventListener("scroll", move, { capture: true, passive: true });
    return () => {
      window.removeEventListener("resize", move);
      window.removeEventListener("scroll", move, { capture: true });
    };
  }, [view, popup]);
}

function movePopup(view: EditorView, popup: HTMLElement | null): void {
  if (!popup) return;
  const { clientWidth, clientHeight } = document.documentElement;
  const place = placeList(
    view.coordsAtPos(view.state.selection.main.head),
    { width: popup.offsetWidth, height: popup.offsetHeight },
    { width: clientWidth, height: clientHeight },
  );
  popup.style.visibility = place ? "" : "hidden";
  popup.style.left = `${place?.left ?? 0}px`;
  popup.style.top = `${place?.top ?? 0}px`;
}
