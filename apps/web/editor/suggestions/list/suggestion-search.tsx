/*
 * Renders the search field above the suggestion rows and drives the selection from the keyboard
 * while the focus stays in the input. The query belongs to the parent and the selection to the
 * editor: typing reports the new text upwards and dispatches a selection effect, and both come
 * back as props. Arrow and page keys dispatch through the same helper, while Enter and Escape hand
 * the focus back to the editor.
 */
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { Search } from "lucide-react";
import { type KeyboardEvent, useEffect, useRef } from "react";
import { TextInput } from "../../../ui/index.ts";
import type { CompletionOption } from "../completion/completion-option.ts";
import { getOptionId, LIST_ID } from "../completion/list-ids.ts";
import { findNextSelection, PAGE_STEP } from "../completion/move-selection.ts";
import { selectSuggestion } from "../completion/suggestion-list-state.ts";
import { filterSuggestions, type VisibleOption } from "./filter-suggestions.ts";
import styles from "./suggestion-list.module.css";

interface SuggestionSearchProps {
  cmInstance: EditorView;
  options: readonly CompletionOption[];
  query: string;
  /**
   * Compared with the index each visible option carries, not with its row number; below zero no
   * row is selected.
   */
  selectedIndex: number;
  visible: readonly VisibleOption[];
  onQueryChange: (query: string) => void;
}

const steps: Readonly<Record<string, number>> = {
  ArrowDown: 1,
  ArrowUp: -1,
  PageDown: PAGE_STEP,
  PageUp: -PAGE_STEP,
};

/** The field that narrows the list down; its keys move in the rows that are left. */
export function SuggestionSearch({
  cmInstance,
  options,
  query,
  selectedIndex,
  visible,
  onQueryChange,
}: SuggestionSearchProps) {
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => input.current?.focus(), []);

  // The default of -1 clears the selection when a search leaves no option, since the index is then
  // undefined.
  const select = (index = -1) => cmInstance.dispatch({ effects: selectSuggestion.of(index) });

  function changeQuery(next: string) {
    onQueryChange(next);
    // Filters anew with the next query, because the visible prop still belongs to the previous one
    // during this call.
    select(filterSuggestions(options, next)[0]?.index);
  }

  function handleKeyDown(event: KeyboardEvent) {
    const step = steps[event.key];
    if (step) {
      const indexes = visible.map(({ index }) => index);
      if (indexes.length > 0) select(findNextSelection(indexes, selectedIndex, step));
    } else if (event.key === "Enter") {
      // A selection that was filtered away falls back to the first row; with no rows nothing is
      // applied, yet the focus still returns.
      const chosen = visible.find(({ index }) => index === selectedIndex) ?? visible[0];
      chosen?.option.apply(cmInstance);
      cmInstance.focus();
    } else if (event.key === "Escape") {
      // The focus going back ends the search.
      cmInstance.focus();
    } else if (!(event.code === "Space" && event.ctrlKey)) {
      // Other keys leave here untouched, so that the input still receives ordinary typing.
      return;
    }
    event.preventDefault();
    event.stopPropagation();
  }

  return (
    <div className={styles.search}>
      <TextInput
        ref={input}
        size="small"
        icon={Search}
        clearButton
        value={query}
        aria-label={t("Search suggestions")}
        aria-controls={LIST_ID}
        aria-activedescendant={selectedIndex < 0 ? undefined : getOptionId(selectedIndex)}
        placeholder={t("Search suggestions")}
        onValueChange={changeQuery}
        onKeyDown={handleKeyDown}
      />
    </div>
  );
}
