import { getMatchColorNumber } from "../../../match-information/index.ts";
import { getCssVariable } from "../../../page/index.ts";
import { getMatchGroupColor } from "../results/match-colors.ts";
import type { EmptyMatchMark, MatchBand, MatchDrawing } from "./match-bands.ts";
import type { TextLayout } from "./text-ruler.ts";

/** Pixels that stay free above and below a band, so that those of two rows do not touch. */
const GAP = 1;
const LINE_WIDTH = 2;

interface Frame extends Pick<TextLayout, "rowHeight" | "padding"> {
  /** Where the top left corner of the canvas lies. */
  origin: { x: number; y: number };
}

/** Paints matches on a canvas, in place of what it shows. */
export function drawMatches(
  context: CanvasRenderingContext2D,
  { bands, marks }: MatchDrawing,
  frame: Frame,
): void {
  context.clearRect(0, 0, context.canvas.width, context.canvas.height);
  for (const sameColor of groupByColor(bands)) drawBands(context, sameColor, frame);
  if (marks.length > 0) drawMarks(context, marks, frame);
}

/** The canvas takes longer to change its colour than to fill a rectangle. */
function groupByColor(bands: readonly MatchBand[]): Iterable<[MatchBand, ...MatchBand[]]> {
  const groups = new Map<number, [MatchBand, ...MatchBand[]]>();
  for (const band of bands) {
    const { groupNum, match } = band.group;
    const color = 2 * getMatchColorNumber(groupNum) + (match % 2);
    const group = groups.get(color);
    if (group) group.push(band);
    else groups.set(color, [band]);
  }
  return groups.values();
}

function drawBands(
  context: CanvasRenderingContext2D,
  bands: [MatchBand, ...MatchBand[]],
  frame: Frame,
): void {
  const { group } = bands[0];
  // What goes on in another row runs into the space beside the text.
  const rects = bands.map(({ left, right, top, runsOutLeft, runsOutRight }) =>
    getRect(
      {
        left: runsOutLeft ? left - frame.padding : left,
        right: runsOutRight ? right + frame.padding : right,
        top,
      },
      frame,
    ),
  );
  context.fillStyle = getMatchGroupColor(group, "fill");
  for (const { x, y, width, height } of rects) context.fillRect(x, y, width, height);
  context.fillStyle = getMatchGroupColor(group, "border");
  for (const { x, y, width, height } of rects) {
    context.fillRect(x, y + height - LINE_WIDTH, width, LINE_WIDTH);
  }
}

/** A dotted line stands where a match has no character of its own. */
function drawMarks(
  context: CanvasRenderingContext2D,
  marks: readonly EmptyMatchMark[],
  frame: Frame,
): void {
  context.strokeStyle = String(getCssVariable("--match-zero-width"));
  context.setLineDash([1, 2]);
  context.beginPath();
  for (const { x: left, top } of marks) {
    const { x, y, height } = getRect({ left, right: left, top }, frame);
    // Half a pixel further, a line covers whole pixels.
    context.moveTo(x + 0.5, y);
    context.lineTo(x + 0.5, y + height);
  }
  context.stroke();
}

function getRect(
  { left, right, top }: Pick<MatchBand, "left" | "right" | "top">,
  { rowHeight, origin }: Frame,
) {
  const x = Math.round(left - origin.x);
  const y = Math.round(top + GAP - origin.y);
  return {
    x,
    y,
    // What takes no room can still be seen.
    width: Math.round(right - origin.x) - x || LINE_WIDTH,
    height: Math.round(top + rowHeight - GAP - origin.y) - y,
  };
}
