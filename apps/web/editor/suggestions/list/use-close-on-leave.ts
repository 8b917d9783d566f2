import type { EditorView } from "@codemirror/view";
import { type RefObject, useEffect } from "react";
import { closeList } from "../completion/start-suggestions.ts";

/** Closes the list when the focus goes to something other than the editor and the list. */
export function useCloseOnLeave(view: EditorView, popup: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const handleFocusOut = ({ relatedTarget }: FocusEvent) => {
      const next = relatedTarget instanceof Node ? relatedTarget : null;
      if (!view.dom.contains(next) && !popup.current?.contains(next)) closeList(view);
    };
    document.addEventListener("focusout", handleFocusOut);
    return () => document.removeEventListener("focusout", handleFocusOut);
  }, [view, popup]);
}
