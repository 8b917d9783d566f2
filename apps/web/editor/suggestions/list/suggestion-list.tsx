import type { EditorState } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import {
  Fragment,
  type RefObject,
  useDeferredValue,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { BodyPortal, useEditorSelector } from "../../text-editor/index.ts";
import { getOptionId, LIST_ID } from "../completion/list-ids.ts";
import { closeList } from "../completion/start-suggestions.ts";
import {
  type SuggestionListState,
  suggestionListField,
} from "../completion/suggestion-list-state.ts";
import { filterSuggestions, type VisibleOption } from "./filter-suggestions.ts";
import { placeList } from "./place-list.ts";
import { SuggestionItem } from "./suggestion-item.tsx";
import styles from "./suggestion-list.module.css";
import { SuggestionSearch } from "./suggestion-search.tsx";

interface SuggestionListProps {
  cmInstance: EditorView;
}

/** More than fit into the list. */
const FIRST_ROWS = 15;

const getList = (state: EditorState) => state.field(suggestionListField, false) ?? null;

/** Shows what may come next, beside the cursor of a pattern editor. */
export function SuggestionList({ cmInstance }: SuggestionListProps) {
  const list = useEditorSelector(cmInstance, getList);
  if (!list) return null;
  return (
    <BodyPortal>
      <OpenSuggestionList cmInstance={cmInstance} list={list} />
    </BodyPortal>
  );
}

function OpenSuggestionList({
  cmInstance,
  list: { options, selectedIndex },
}: SuggestionListProps & { list: SuggestionListState }) {
  const popup = useRef<HTMLDivElement>(null);
  const { query, setQuery } = useSuggestionSearch(cmInstance);
  const visible = useMemo(() => filterSuggestions(options, query ?? ""), [options, query]);
  useListPlacement(cmInstance, popup);
  useCloseOnLeave(cmInstance, popup);

  // Drawing hundreds of rows takes longer than a frame, so those in view come first.
  const isComplete = useDeferredValue(true, false);
  const drawn = isComplete ? visible : visible.slice(0, FIRST_ROWS);

  const rows = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them can move the selected row
  useLayoutEffect(() => {
    rows.current?.querySelector("[aria-selected=true]")?.scrollIntoView({ block: "nearest" });
  }, [query, selectedIndex, isComplete]);

  return (
    <div ref={popup} className={styles.popup} data-long={options.length > FIRST_ROWS || undefined}>
      {query !== null && (
        <SuggestionSearch
          cmInstance={cmInstance}
          options={options}
          query={query}
          selectedIndex={selectedIndex}
          visible={visible}
          onQueryChange={setQuery}
        />
      )}
      <div
        ref={rows}
        id={LIST_ID}
        role="listbox"
        aria-label={t("Regex suggestions")}
        className={styles.rows}
        // The editor keeps the focus and its selection.
        onMouseDown={(event) => event.preventDefault()}
      >
        {drawn.map(({ option, index }, place) => (
          <Fragment key={option.id}>
            {startsSection(visible, place) && (
              <div role="presentation" className={styles.divider} />
            )}
            <SuggestionItem
              cmInstance={cmInstance}
              option={option}
              index={index}
              id={getOptionId(index)}
              isSelected={index === selectedIndex}
            />
          </Fragment>
        ))}
        {visible.length === 0 && (
          <div className={styles.empty}>
            {options.length === 0
              ? t("No suggestions are available here")
              : t("No matching suggestions")}
          </div>
        )}
      </div>
    </div>
  );
}

function startsSection(visible: readonly VisibleOption[], place: number): boolean {
  const previous = visible[place - 1]?.option;
  if (!previous) return false;
  return previous.isSuffix === true || previous.section !== visible[place]?.option.section;
}

/** Closes the list when the focus goes to something other than the editor and the list. */
function useCloseOnLeave(view: EditorView, popup: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const handleFocusOut = ({ relatedTarget }: FocusEvent) => {
      const next = relatedTarget instanceof Node ? relatedTarget : null;
      if (!view.dom.contains(next) && !popup.current?.contains(next)) closeList(view);
    };
    document.addEventListener("focusout", handleFocusOut);
    return () => document.removeEventListener("focusout", handleFocusOut);
  }, [view, popup]);
}

/** Keeps the list beside the cursor, whatever scrolls, and out of sight while the cursor is. */
function useListPlacement(view: EditorView, popup: RefObject<HTMLElement | null>): void {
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

/** The search in the open list: Ctrl+Space in the editor begins it, going back there ends it. */
function useSuggestionSearch(view: EditorView) {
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
