import { clamp } from "../../../page/index.ts";

/** Pixels between the line of the cursor and the list. */
const GAP = 4;
/** Pixels that stay free at the edges of the window. */
const MARGIN = 8;

interface Size {
  width: number;
  height: number;
}

/** Finds the place for a list beside the cursor, in pixels of the window; null when that is out of view. */
export function placeList(
  cursor: Pick<DOMRect, "left" | "right" | "top" | "bottom"> | null,
  list: Size,
  window: Size,
): { left: number; top: number } | null {
  if (!cursor || cursor.bottom < 0 || cursor.top > window.height) return null;
  if (cursor.right < 0 || cursor.left > window.width) return null;
  const below = cursor.bottom + GAP;
  const fitsBelow = below + list.height <= window.height - MARGIN;
  const top = fitsBelow ? below : cursor.top - list.height - GAP;
  return {
    left: keepInside(cursor.left, list.width, window.width),
    top: keepInside(top, list.height, window.height),
  };
}

/** A list larger than the window starts at its edge. */
function keepInside(start: number, length: number, available: number): number {
  return clamp(start, MARGIN, Math.max(MARGIN, available - length - MARGIN));
}
