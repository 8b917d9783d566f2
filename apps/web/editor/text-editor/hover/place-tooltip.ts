import { clamp } from "../../../page/index.ts";
import type { ScreenRect } from "./hover-store.ts";

/** Between a tooltip and what it points at, in pixels. */
const GAP = 9;

interface TooltipSurroundings {
  target: ScreenRect;
  /** Where the arrow should point. */
  pointerX: number;
  /** The size of the tooltip. */
  width: number;
  height: number;
  windowWidth: number;
  windowHeight: number;
  /** What stays free between the tooltip and the sides of the window, and its foot. */
  sideMargin: number;
  footMargin: number;
}

export interface TooltipPlace {
  side: "top" | "bottom";
  left: number;
  top: number;
  /** The middle of the arrow, from the tooltip's left edge. */
  arrowX: number;
}

/** Where a tooltip goes: above its target if there is room, else where there is more. */
export function placeTooltip({
  target,
  pointerX,
  width,
  height,
  windowWidth,
  windowHeight,
  sideMargin,
  footMargin,
}: TooltipSurroundings): TooltipPlace {
  const left = clamp(pointerX - width / 2, sideMargin, windowWidth - width - sideMargin);
  const arrowX = Math.round(clamp(pointerX - left, sideMargin, width - sideMargin));
  const above = target.top - GAP;
  const below = windowHeight - target.bottom - GAP - footMargin;
  const side = height <= above || above >= below ? "top" : "bottom";
  const top = side === "top" ? target.top - GAP - height : target.bottom + GAP;
  return { side, left, top: clamp(top, 0, windowHeight - height - footMargin), arrowX };
}
