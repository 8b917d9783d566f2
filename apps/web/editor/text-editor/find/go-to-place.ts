import { findNext, findPrevious } from "@codemirror/search";
import { EditorSelection } from "@codemirror/state";
import { type Command, EditorView } from "@codemirror/view";
import type { FoundPlaces } from "./found-places.ts";

/** What the open find panels tell of. */
export const shownPlaces = new WeakMap<EditorView, FoundPlaces>();

function selectNeighbour(view: EditorView, found: FoundPlaces, step: 1 | -1): void {
  const place = found.getNeighbour(view.state.selection.main, step);
  if (!place) return;
  const selection = EditorSelection.range(place.from, place.to);
  view.dispatch({
    selection,
    effects: EditorView.scrollIntoView(selection),
    userEvent: "select.search",
  });
  const field = document.activeElement;
  if (field instanceof HTMLInputElement && view.dom.contains(field)) field.select();
}

/**
 * Goes from place to place. Those of an open panel are known; the editor's own command, which serves
 * without one, may have to go through all of a long text for the next.
 */
function goToPlace(step: 1 | -1, searchText: Command): Command {
  return (view) => {
    const found = shownPlaces.get(view);
    if (!found) return searchText(view);
    if (found.isComplete) {
      selectNeighbour(view, found, step);
      return true;
    }
    const { doc, selection } = view.state;
    void found.whenComplete.then((isDone) => {
      // Who writes on meanwhile stays there, and the places of another text are not those of this one.
      const isUntouched = view.state.doc === doc && view.state.selection.eq(selection);
      if (isDone && isUntouched) selectNeighbour(view, found, step);
    });
    return true;
  };
}

export const goToNextPlace = goToPlace(1, findNext);
export const goToPreviousPlace = goToPlace(-1, findPrevious);
