/*
 * Draws the find field, the result count and the buttons, and keeps no state of its own: what it
 * shows comes from the query, the found places and the selection of the view. Typing dispatches a
 * new query to the editor, whose update starts the search and has the panel drawn again. Keys go
 * through the editor's keymap, so they run the same commands as the buttons.
 */
import { closeSearchPanel, SearchQuery, setSearchQuery } from "@codemirror/search";
import { type EditorView, runScopeHandlers } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { ChevronDown, ChevronUp, X } from "lucide-react";
import type { KeyboardEvent } from "react";
import { useNumberFormat } from "../../../page/index.ts";
import { shortcuts } from "../../../shortcuts/index.ts";
import { IconButton, TextInput } from "../../../ui/index.ts";
import { findNextResult, findPreviousResult } from "./find-keys.ts";
import styles from "./find-panel.module.css";
import type { FoundPlaces } from "./found-places.ts";
import { goToNextPlace, goToPreviousPlace } from "./go-to-place.ts";

interface FindPanelProps {
  view: EditorView;
  query: SearchQuery;
  /**
   * The same object is refilled by each search, so a change in it shows only when the panel is
   * drawn again.
   */
  found: FoundPlaces;
}

/** Searches for a text in an editor. */
export function FindPanel({ view, query, found }: FindPanelProps) {
  const formatNumber = useNumberFormat();
  const hasMatches = found.count > 0;

  function handleKeyDown(event: KeyboardEvent) {
    // Enter on a focused button has to press it; the keymap would take it for going to the next
    // result, even on the closing button.
    const isPress = event.key === "Enter" && event.target instanceof HTMLButtonElement;
    // While an input method is composing, Enter and Escape belong to it.
    if (event.nativeEvent.isComposing || isPress) return;
    if (!runScopeHandlers(view, event.nativeEvent, "search-panel")) return;
    // Only for keys that a binding has handled; others keep their usual effect, such as typing
    // into the field.
    event.preventDefault();
    event.stopPropagation();
  }

  return (
    <search className={styles.panel} aria-label={t("Find in text")} onKeyDown={handleKeyDown}>
      <TextInput
        className={styles.field}
        size="small"
        autoFocus
        codeInput
        selectOnFocus
        autoComplete="off"
        spellCheck={false}
        aria-label={t("Find in text")}
        placeholder={t("Find in text")}
        // The editor looks for this attribute when it is asked to find again.
        main-field="true"
        value={query.search}
        onValueChange={(search) => {
          // The field is controlled, so the typed text returns through the editor's state. Being
          // literal, a typed backslash and n stay two characters instead of a line break.
          view.dispatch({ effects: setSearchQuery.of(new SearchQuery({ search, literal: true })) });
        }}
        endAdornment={
          <output className={styles.count}>
            {formatNumber(found.getNumber(view.state.selection.main))}/{formatNumber(found.count)}
            {!found.isComplete && "+"}
          </output>
        }
      />
      <IconButton
        variant="ghost"
        icon={ChevronUp}
        tooltip={t("Previous result")}
        shortcut={findPreviousResult}
        disabled={!hasMatches}
        onClick={() => goToPreviousPlace(view)}
      />
      <IconButton
        variant="ghost"
        icon={ChevronDown}
        tooltip={t("Next result")}
        shortcut={findNextResult}
        disabled={!hasMatches}
        onClick={() => goToNextPlace(view)}
      />
      <IconButton
        variant="ghost"
        icon={X}
        tooltip={t("Close Find")}
        shortcut={shortcuts.escape}
        onClick={() => closeSearchPanel(view)}
      />
    </search>
  );
}
