import { ChangeSet, type Text } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { emptyMatchGroupIndex } from "../results/match-group-index.ts";
import { matchLookupField, setMatchPreview } from "../results/match-lookup-field.ts";
import { type KnownMatches, previewMatches } from "./match-preview.ts";

export { getLineReach } from "./line-reach.ts";

/**
 * Paints the matches of an editor's text after a search of a part of it: around what has changed, or,
 * when too little is known, of what is in view. Tells whether that was possible.
 */
export async function showPreview(view: EditorView, known: KnownMatches): Promise<boolean> {
  const { doc, lineBreak } = view.state;
  // Of this text: the next key may come while the search runs.
  const { viewport } = view;
  // The engine must see the same lines as the editor.
  if (lineBreak !== "\n") return false;
  const { changes, preview } = view.state.field(matchLookupField);
  const isKnown = known.index !== emptyMatchGroupIndex;
  // What is painted may belong to another pattern.
  if (preview && !isKnown) view.dispatch({ effects: setMatchPreview.of(null) });
  const found =
    (isKnown && (await previewMatches(known, changes, doc))) ||
    (await previewMatches(...getViewAsChange(known, viewport, doc)));
  if (!found || view.state.doc !== doc) return false;
  view.dispatch({ effects: setMatchPreview.of(found) });
  return true;
}

/**
 * Takes what is in view for a change of a text without matches, and all that stands before it too where
 * matches can go on over several lines. Otherwise only their numbers are not known, which decide
 * between two shades of a colour.
 */
export function getViewAsChange(
  { reach, findMatches }: KnownMatches,
  { from, to }: { from: number; to: number },
  doc: Text,
): [KnownMatches, ChangeSet, Text] {
  const start = reach?.lines === 0 ? from : 0;
  const change = { from: start, to, insert: doc.slice(start, to) };
  const nothingKnown = { index: emptyMatchGroupIndex, reach, findMatches };
  return [nothingKnown, ChangeSet.of(change, doc.length), doc];
}
