import type { EditorView } from "@codemirror/view";
import { emptyMatchGroupIndex } from "./match-group-index.ts";
import { getMatchLookup } from "./match-lookup-field.ts";

/**
 * How a selection stands to the matches: within one, touching at least one but within none, apart
 * from all, or not known.
 */
export type SelectionMatchStatus = "matched" | "mixed" | "unmatched" | "unknown";

export function getSelectionMatchStatus({ state }: EditorView): SelectionMatchStatus {
  const lookup = getMatchLookup(state);
  if (lookup === emptyMatchGroupIndex) return "unknown";
  const { from, to } = state.selection.main;
  let status: SelectionMatchStatus = "unmatched";
  lookup.forEachGroupOverlapping(from, to, ({ groupNum }, start, end) => {
    if (groupNum !== 0) return;
    if (start <= from && end >= to) status = "matched";
    else if (status === "unmatched") status = "mixed";
  });
  return status;
}
