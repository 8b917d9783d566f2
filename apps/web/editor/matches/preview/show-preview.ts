import { ChangeSet, type Text } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { emptyMatchGroupIndex } from "../results/match-group-index.ts";
import { matchLookupField, setMatchPreview } from "../results/match-lookup-field.ts";
import { type KnownMatches, previewMatches } from "./match-preview.ts";

/**
 * Paints the matches of an editor's text after a search of a part of it: around what has changed, or,
 * when nothing is known, from the start down to what is in view. Tells whether that was possible.
 */
export async function showPreview(view: EditorView, known: KnownMatches): Promise<boolean> {
  const { doc, lineBreak } = view.state;
  // The engine must see the same lines as the editor.
  if (lineBreak !== "\n") return false;
  const { changes, preview } = view.state.field(matchLookupField);
  const isKnown = known.index !== emptyMatchGroupIndex;
  // What is painted may belong to another pattern.
  if (preview && !isKnown) view.dispatch({ effects: setMatchPreview.of(null) });
  const part = isKnown ? changes : replaceStart(doc, view.viewport.to);
  const found = await previewMatches(known, part, doc);
  if (!found || view.state.doc !== doc) return false;
  view.dispatch({ effects: setMatchPreview.of(found) });
  return true;
}

/** Puts the same text in the place of all that stands before a position. */
function replaceStart(doc: Text, to: number): ChangeSet {
  return ChangeSet.of({ from: 0, to, insert: doc.slice(0, to) }, doc.length);
}
