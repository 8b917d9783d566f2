import type { EditorView } from "@codemirror/view";
import type { ScreenRect } from "./hover-store.ts";
import { distanceToRect, isPointInsideRect, type Point, TOLERANCE, unionRects } from "./rects.ts";
import { findVisualRowBoundary } from "./visual-row-boundary.ts";

/** A visual row of a wrapped line, or a whole line that does not wrap. */
export interface TextFragment {
  kind: "text";
  from: number;
  /** Not included; past the line's end when its break belongs to the fragment. */
  to: number;
  rect: ScreenRect;
  /** The position that the pointer means. */
  pos: number;
}

/** A sign that the editor shows in place of a character, or for the end of a line. */
export interface WidgetFragment {
  kind: "widget";
  rect: ScreenRect;
  pos: number;
}

/** The piece of an editor that the pointer is on. */
export type HoverFragment = TextFragment | WidgetFragment;

interface Range {
  from: number;
  to: number;
}

/** The edge of a position, or null while it is not drawn: the editor then has none, or throws. */
export function safeCoordsAtPos(view: EditorView, pos: number, side: -1 | 1): ScreenRect | null {
  try {
    return view.coordsAtPos(pos, side);
  } catch {
    return null;
  }
}

function coordsAtEitherSide(view: EditorView, pos: number): ScreenRect | null {
  return safeCoordsAtPos(view, pos, 1) ?? safeCoordsAtPos(view, pos, -1);
}

/** The right edge of what ends at a position; a line break ends where its line does, not below. */
function coordsAtEnd(view: EditorView, end: number, from: number): ScreenRect | null {
  return safeCoordsAtPos(view, Math.min(end, view.state.doc.lineAt(from).to), -1);
}

function clampPos(pos: number, { from, to }: Range): number {
  return Math.max(from, Math.min(pos, to - 1));
}

function clampRange(range: Range, fragment: Range): Range | null {
  const from = Math.max(range.from, fragment.from);
  const to = Math.min(range.to, fragment.to);
  return from < to ? { from, to } : null;
}

function getLineFragment(view: EditorView, pos: number): TextFragment | null {
  const coords = coordsAtEitherSide(view, pos);
  if (!coords) return null;
  const { doc } = view.state;
  const line = doc.lineAt(pos);
  const range = {
    from: line.from,
    to: Math.min(doc.length, Math.max(line.to, line.from + 1)),
  };
  const { left, right } = view.contentDOM.getBoundingClientRect();
  const rect = { left, right, top: coords.top, bottom: coords.bottom };
  return { kind: "text", ...range, rect, pos: clampPos(pos, range) };
}

function getRowFragment(view: EditorView, pos: number): TextFragment | null {
  const row = coordsAtEitherSide(view, pos);
  if (!row) return null;
  const { doc } = view.state;
  const line = doc.lineAt(pos);
  const search = {
    getValueAtPos: (at: number) => coordsAtEitherSide(view, at),
    isVisible: ({ top, bottom }: ScreenRect) => bottom > row.top - 0.5 && top < row.bottom + 0.5,
    onMissingValue: (boundary: "first" | "last") =>
      boundary === "first" ? ("upper" as const) : ("lower" as const),
  };
  const first =
    findVisualRowBoundary({ ...search, searchFrom: line.from, searchTo: pos, boundary: "first" }) ??
    pos;
  const last =
    findVisualRowBoundary({ ...search, searchFrom: pos, searchTo: line.to, boundary: "last" }) ??
    pos;
  const range = { from: first, to: Math.min(doc.length, Math.max(first, last) + 1) };
  const rect = unionRects(row, safeCoordsAtPos(view, first, 1), coordsAtEnd(view, range.to, first));
  return { kind: "text", ...range, rect, pos: clampPos(pos, range) };
}

/** The fragment under a point, or null when the point touches no text. */
export function findFragmentAtPoint(view: EditorView, point: Point): TextFragment | null {
  let found: number | null;
  try {
    found = view.posAtCoords(point);
  } catch {
    return null;
  }
  if (found === null) return null;
  const lastPos = view.state.doc.length - 1;
  const pos = Math.max(0, Math.min(found, lastPos));
  const getFragment = view.lineWrapping ? getRowFragment : getLineFragment;
  const fragment = getFragment(view, pos);
  if (!fragment || isPointInsideRect(point, fragment.rect)) return fragment;

  // Where a line wraps, one position has two places: the point may mean the other one.
  const candidates = [fragment];
  if (view.lineWrapping) {
    for (const neighbour of [pos - 1, pos + 1]) {
      const other = neighbour >= 0 && neighbour <= lastPos && getFragment(view, neighbour);
      if (other) candidates.push(other);
    }
  }
  const score = ({ rect }: TextFragment) => {
    const { dx, dy } = distanceToRect(point, rect);
    return 1000 * dy + dx;
  };
  const nearest = candidates.reduce((best, next) => (score(next) < score(best) ? next : best));
  if (!isPointInsideRect(point, nearest.rect)) return null;
  return { ...nearest, pos: clampPos(pos, nearest) };
}

function getCell(view: EditorView, range: Range, fragment: TextFragment): ScreenRect | null {
  const clamped = clampRange(range, fragment);
  if (!clamped) return null;
  const start = safeCoordsAtPos(view, clamped.from, 1);
  const end = coordsAtEnd(view, clamped.to, clamped.from);
  return start && end && unionRects(start, end);
}

/** The position of the character under a point: that of the fragment, or the one before it. */
export function findPosAtPoint(
  view: EditorView,
  point: Point,
  fragment: TextFragment,
): number | null {
  const { pos } = fragment;
  const before = Math.max(0, pos - 1);
  const after = Math.min(view.state.doc.length, pos + 1);
  const cellBefore = getCell(view, { from: before, to: pos }, fragment);
  const cell = getCell(view, { from: pos, to: after }, fragment);
  const distance = (rect: ScreenRect | null) =>
    rect ? distanceToRect(point, rect).d : Number.POSITIVE_INFINITY;
  const toBefore = distance(cellBefore);
  const toCell = distance(cell);
  const toNearest = Math.min(toBefore, toCell);
  // Beside the text of a line that does not wrap there is no character.
  if (toNearest > (view.lineWrapping ? Number.MAX_VALUE : TOLERANCE)) return null;
  return toBefore <= toCell ? before : pos;
}

/** The box around the part of a range that lies on a fragment, or null when none does. */
export function getRangeRect(
  view: EditorView,
  range: Range,
  fragment: TextFragment,
): ScreenRect | null {
  const clamped = clampRange(range, fragment);
  if (!clamped) return null;
  const start = safeCoordsAtPos(view, clamped.from, 1);
  const end = coordsAtEnd(view, clamped.to, clamped.from);
  const { rect } = fragment;
  const measured = start ?? end;
  if (!measured) return rect;
  // An end that is not drawn lies beyond the edge of the fragment.
  const { top, bottom } = measured;
  const box = unionRects(
    start ?? { left: rect.left, right: rect.left, top, bottom },
    end ?? { left: rect.right, right: rect.right, top, bottom },
  );
  // A sign without a width still gets something that a tooltip can point at.
  return box.right - box.left < 0.5
    ? { ...box, right: box.left + view.defaultCharacterWidth }
    : box;
}
