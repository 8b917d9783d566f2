import type { EditorView } from "@codemirror/view";
import { getTextBoxes } from "../text-direction/text-boxes.ts";
import type { ScreenRect } from "./hover-store.ts";

export interface Point {
  x: number;
  y: number;
}

/** What the pointer is on: a character, or a sign that stands for one or for the end of a line. */
export interface HoverFragment {
  kind: "text" | "widget";
  pos: number;
  rect: ScreenRect;
}

/** How far, in pixels, a point may lie outside of what it still touches. */
const TOLERANCE = 0.5;

function touches({ x, y }: Point, { left, right, top, bottom }: ScreenRect): boolean {
  return (
    x >= left - TOLERANCE &&
    x <= right + TOLERANCE &&
    y >= top - TOLERANCE &&
    y <= bottom + TOLERANCE
  );
}

/** The character under a point, or null where the point touches none. */
export function findCharacterAtPoint(view: EditorView, point: Point): HoverFragment | null {
  // The nearest place between two characters: the point is on one of them.
  const between = view.posAtCoords(point);
  if (between === null) return null;
  for (const pos of [between, between - 1]) {
    const rect = pos >= 0 ? view.coordsForChar(pos) : null;
    if (rect && touches(point, rect)) return { kind: "text", pos, rect };
  }
  return null;
}

/**
 * What a tooltip for a range points at: the part of the range in the row of the hovered character, or
 * the hovered sign.
 */
export function getRangeRect(
  view: EditorView,
  { from, to }: { from: number; to: number },
  { kind, pos, rect: row }: HoverFragment,
): ScreenRect {
  if (kind === "widget") return row;
  const line = view.state.doc.lineAt(pos);
  const boxes = getTextBoxes(
    view,
    Math.max(from, line.from, view.viewport.from),
    Math.min(to, line.to, view.viewport.to),
  ).filter(({ top, bottom }) => top < row.bottom - TOLERANCE && bottom > row.top + TOLERANCE);
  return {
    left: Math.min(row.left, ...boxes.map(({ left }) => left)),
    right: Math.max(row.right, ...boxes.map(({ right }) => right)),
    top: Math.min(row.top, ...boxes.map(({ top }) => top)),
    bottom: Math.max(row.bottom, ...boxes.map(({ bottom }) => bottom)),
  };
}
