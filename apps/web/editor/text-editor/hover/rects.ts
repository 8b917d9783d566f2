import type { ScreenRect } from "./hover-store.ts";

export interface Point {
  x: number;
  y: number;
}

/** How far, in pixels, a point may lie outside of what it still touches. */
export const TOLERANCE = 0.5;

/** How far a point lies from a rectangle on each axis; 0 where it lies within. */
export function distanceToRect({ x, y }: Point, rect: ScreenRect) {
  const dx = Math.max(rect.left - x, 0, x - rect.right);
  const dy = Math.max(rect.top - y, 0, y - rect.bottom);
  return { dx, dy, d: Math.max(dx, dy) };
}

export function isPointInsideRect(point: Point, rect: ScreenRect): boolean {
  return distanceToRect(point, rect).d <= TOLERANCE;
}

/** The box around the first rectangle and all others that are there. */
export function unionRects(first: ScreenRect, ...others: (ScreenRect | null)[]): ScreenRect {
  const present = [first, ...others.filter((rect) => rect !== null)];
  return {
    // In text from right to left the editor gives a position's sides in their reading order.
    left: Math.min(...present.map(({ left, right }) => Math.min(left, right))),
    right: Math.max(...present.map(({ left, right }) => Math.max(left, right))),
    top: Math.min(...present.map(({ top }) => top)),
    bottom: Math.max(...present.map(({ bottom }) => bottom)),
  };
}
