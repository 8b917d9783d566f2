/*
 * Builds the facts in steps: the position of the head always, then for a selection its size, its
 * line breaks if it has some, and what the match lookup knows of it.
 */
import type { EditorState } from "@codemirror/state";
import { type TextKey, t } from "@sievelab/translations";
import { matchLookupFacet } from "./match-lookup.ts";

/** What the status bar says of the cursor or the selection, in its order. */
export function getSelectionFacts(
  state: EditorState,
  formatNumber: (value: number) => string,
): string[] {
  const { head, from, to, empty } = state.selection.main;
  const line = state.doc.lineAt(head);
  const column = head - line.from + 1;
  const facts = [t("Line {1}, column {2}", formatNumber(line.number), formatNumber(column))];
  if (empty) return facts;

  const count = (value: number, one: TextKey, many: TextKey) =>
    facts.push(t(value === 1 ? one : many, formatNumber(value)));
  count(to - from, "{1} character", "{1} characters");
  const lineBreaks = state.doc.lineAt(to).number - state.doc.lineAt(from).number;
  if (lineBreaks > 0) count(lineBreaks, "{1} line break", "{1} line breaks");
  return [...facts, ...getMatchFacts(state, formatNumber)];
}

function getMatchFacts(state: EditorState, formatNumber: (value: number) => string): string[] {
  const { from, to } = state.selection.main;
  const lookup = state.facet(matchLookupFacet);
  const count = lookup?.countMatchesOverlapping(from, to) ?? 0;
  if (count === 0) return [];
  if (count > 1) return [t("{1} matches", formatNumber(count))];
  let match = 0;
  let groupNum = 0;
  let groupName: string | null | undefined;
  // Each visit overwrites the one before, so the group visited last, that of the highest priority,
  // remains.
  lookup?.forEachGroupOverlapping(from, to, (group) => {
    ({ match, groupNum, groupName } = group);
  });
  const facts = [t("Match {1}", formatNumber(match + 1))];
  // Group 0 is the match as a whole, which the first fact names already.
  if (groupNum !== 0) {
    facts.push(t("Group {1}", groupName ? `\`${groupName}\`` : formatNumber(groupNum)));
  }
  return facts;
}
