import type { EditorView } from "@codemirror/view";

/** A part of a row on the screen, in pixels. */
export interface Stretch {
  left: number;
  right: number;
}

/**
 * The boxes of the characters of a range, in the window. Neighbours in the text can stand far from each
 * other where it runs from right to left, and only the browser knows them all. For texts that are drawn.
 */
export function getTextBoxes(view: EditorView, from: number, to: number): DOMRect[] {
  const start = view.domAtPos(from, 1);
  const end = view.domAtPos(to, -1);
  const range = document.createRange();
  range.setStart(start.node, start.offset);
  range.setEnd(end.node, end.offset);
  return [...range.getClientRects()];
}

/** Joins the boxes of one row that touch, from left to right. */
export function joinStretches(boxes: readonly Stretch[]): Stretch[] {
  // What takes no room is seen only where there is nothing else.
  const wide = boxes.filter(({ left, right }) => right - left > 0.1);
  const joined: Stretch[] = [];
  for (const { left, right } of (wide.length > 0 ? wide : boxes).toSorted(
    (a, b) => a.left - b.left,
  )) {
    const last = joined.at(-1);
    if (last && left <= last.right + 0.5) last.right = Math.max(last.right, right);
    else joined.push({ left, right });
  }
  return joined;
}
