import type { SearchQuery } from "@codemirror/search";
import type { EditorState, SelectionRange } from "@codemirror/state";

/** A place of the text, in UTF-16 code units. */
export interface FoundRange {
  from: number;
  to: number;
}

/** Every place that a query finds, in the order of the text. */
export function findAllMatches(state: EditorState, query: SearchQuery): FoundRange[] {
  if (!query.valid) return [];
  const found: FoundRange[] = [];
  const cursor = query.getCursor(state);
  for (let step = cursor.next(); !step.done; step = cursor.next()) found.push(step.value);
  return found;
}

/** The number, from 1, of the place that is selected exactly; 0 when none is. */
export function getCurrentMatch(found: readonly FoundRange[], selected: SelectionRange): number {
  let low = 0;
  let high = found.length - 1;
  while (low <= high) {
    const middle = (low + high) >> 1;
    const { from, to } = found[middle]!;
    if (from === selected.from) return to === selected.to ? middle + 1 : 0;
    if (from < selected.from) low = middle + 1;
    else high = middle - 1;
  }
  return 0;
}
