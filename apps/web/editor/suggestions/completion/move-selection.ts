import type { EditorView } from "@codemirror/view";
import { clamp } from "../../../page/index.ts";
import { selectSuggestion, suggestionListField } from "./suggestion-list-state.ts";

/** How many rows a page key moves by. */
export const PAGE_STEP = 8;

/**
 * Finds where the selection goes among some of the options, given by their indexes: single steps go
 * round at the ends, longer ones stop there. Undefined when there is nothing to select.
 */
export function findNextSelection(
  indexes: readonly number[],
  selectedIndex: number,
  step: number,
): number | undefined {
  const place = indexes.indexOf(selectedIndex);
  const { length } = indexes;
  const target = place >= 0 ? place + step : step < 0 ? -1 : 0;
  const isSingle = Math.abs(step) === 1;
  return indexes[isSingle ? (target + length) % length : clamp(target, 0, length - 1)];
}

/** Moves the selection of the open list; false without one. */
export function moveSelection(view: EditorView, step: number): boolean {
  const list = view.state.field(suggestionListField);
  if (!list || list.options.length === 0) return false;
  const next = findNextSelection([...list.options.keys()], list.selectedIndex, step);
  view.dispatch({ effects: selectSuggestion.of(next ?? -1) });
  return true;
}
