import { EditorSelection, type Extension, findClusterBreak, Prec } from "@codemirror/state";
import { EditorView, type KeyBinding, keymap } from "@codemirror/view";
import { findVisualRowBoundary } from "../hover/visual-row-boundary.ts";

export { lineDirections } from "./line-directions.ts";

import { measureMixedRow } from "./mixed-rows.ts";
import { mixedRowFacet } from "./right-to-left.ts";
import { selectionBoxes } from "./selection-boxes.ts";

interface Position {
  head: number;
  /** Where a row or a run of letters ends at a position, the cursor stands before it (-1) or after it. */
  assoc: number;
}

/** Where the row of a position begins or ends in the text. */
function findRowEnd(view: EditorView, { head, assoc }: Position, forward: boolean): Position {
  const line = view.state.doc.lineAt(head);
  // Beyond the outermost letter, whichever way that one runs.
  const lineEnd = forward ? { head: line.to, assoc: 1 } : { head: line.from, assoc: -1 };
  if (!view.lineWrapping) return lineEnd;
  const getMiddle = (pos: number, side: -1 | 1) => {
    const coords = view.coordsAtPos(pos, side);
    return coords && (coords.top + coords.bottom) / 2;
  };
  const rowMiddle = getMiddle(head, assoc < 0 ? -1 : 1);
  if (rowMiddle === null) return lineEnd;
  const found = findVisualRowBoundary({
    searchFrom: forward ? head : line.from,
    searchTo: forward ? line.to : head,
    boundary: forward ? "last" : "first",
    getValueAtPos: (pos) => getMiddle(pos, 1),
    isVisible: (middle) => Math.abs(middle - rowMiddle) < view.defaultLineHeight / 2,
    // Of a long line only what is near the cursor is drawn.
    onMissingValue: () => (forward ? "lower" : "upper"),
  });
  if (found === null) return { head, assoc };
  if (found === lineEnd.head) return lineEnd;
  if (!forward) return { head: found, assoc: 1 };
  return { head: line.from + findClusterBreak(line.text, found - line.from), assoc: -1 };
}

function goToRowEnd(view: EditorView, forward: boolean, isExtending: boolean): boolean {
  const { main } = view.state.selection;
  const { head, assoc } = findRowEnd(view, main, forward);
  const range = isExtending
    ? EditorSelection.range(main.anchor, head, undefined, undefined, assoc)
    : EditorSelection.cursor(head, assoc);
  view.dispatch({
    selection: EditorSelection.create([range]),
    scrollIntoView: true,
    userEvent: "select",
  });
  return true;
}

function bindRowEnd(key: string, forward: boolean): KeyBinding {
  return {
    key,
    run: (view) => goToRowEnd(view, forward, false),
    shift: (view) => goToRowEnd(view, forward, true),
  };
}

/**
 * What a text needs whose letters do not stand one after the other. The editor's own Home and End go by
 * the places on the screen, and so to the wrong end of a word or between letters that are one sign.
 */
export const mixedDirections: Extension = [
  EditorView.perLineTextDirection.of(true),
  Prec.high(keymap.of([bindRowEnd("Home", false), bindRowEnd("End", true)])),
  selectionBoxes,
  mixedRowFacet.of(measureMixedRow),
];
