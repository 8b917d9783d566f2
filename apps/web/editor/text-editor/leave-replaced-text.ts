import type { Transaction } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";

/** In UTF-16 code units. Of a line this long that wraps, the editor draws only the part in view. */
const LONG_LINE = 20_000;

/**
 * Scrolls to the start before a very long line takes the place of all that is in view. By the old
 * place, which may lie far behind the new text, the editor would draw nothing of that line, never
 * learn its height, and from then on draw nearly all of it at each key press.
 */
export function leaveReplacedText(view: EditorView, transactions: readonly Transaction[]): void {
  if (!transactions.some((transaction) => bringsLongLine(view, transaction))) return;
  if (view.scrollDOM.scrollTop === 0) return;
  // Asking for a place has the editor do what it has put off, such as scrolling to the cursor.
  view.coordsAtPos(0);
  view.scrollDOM.scrollTop = 0;
  view.requestMeasure();
  view.coordsAtPos(0);
}

function bringsLongLine({ viewport }: EditorView, { changes, newDoc }: Transaction): boolean {
  let isLong = false;
  changes.iterChangedRanges((from, to, newFrom) => {
    const isAllInView = from <= viewport.from && to >= viewport.to;
    if (isAllInView && newDoc.lineAt(newFrom).length >= LONG_LINE) isLong = true;
  });
  return isLong;
}
