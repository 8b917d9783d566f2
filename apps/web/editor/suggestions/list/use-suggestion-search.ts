import type { EditorView } from "@codemirror/view";
import { useEffect, useState } from "react";

/** The search in the open list: Ctrl+Space in the editor begins it, going back there ends it. */
export function useSuggestionSearch(view: EditorView) {
  /** Null while nothing is searched for. */
  const [query, setQuery] = useState<string | null>(null);
  useEffect(() => {
    const handleKey = (event: KeyboardEvent) => {
      // The code, as the key of another layout may be no space.
      if (event.code !== "Space" || !event.ctrlKey) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      setQuery("");
    };
    const endSearch = () => setQuery(null);
    view.dom.addEventListener("keydown", handleKey, { capture: true });
    view.dom.addEventListener("focusin", endSearch);
    return () => {
      view.dom.removeEventListener("keydown", handleKey, { capture: true });
      view.dom.removeEventListener("focusin", endSearch);
    };
  }, [view]);
  return { query, setQuery };
}
