import type { MatchGroup } from "../../../engines/index.ts";
import { getCssVariable } from "../../../state/index.ts";
import { getMatchColorNumber, getMatchGroupColor } from "../results/match-colors.ts";
import type { MatchBand, MatchDrawing } from "./match-bands.ts";
import type { TextLayout } from "./text-ruler.ts";

/** Pixels that stay free above and below a band, so that those of two rows do not touch. */
const GAP = 1;
const LINE_WIDTH = 2;

interface BandColors {
  fill: string;
  border: string;
  /** For where a band leads over into the next row. */
  fade: string;
}

/** Paints matches on a canvas whose top left corner lies at this place of the layout. */
export function drawMatches(
  context: CanvasRenderingContext2D,
  { bands, marks }: MatchDrawing,
  { rowHeight, padding }: Pick<TextLayout, "rowHeight" | "padding">,
  origin: { x: number; y: number },
): void {
  const { width, height } = context.canvas;
  context.clearRect(0, 0, width, height);

  const getColors = createColorReader();
  for (const band of bands) {
    const { fill, border, fade } = getColors(band.group);
    const { x, y, width, height } = getBandRect(band, rowHeight, origin);
    context.fillStyle = fade;
    if (band.isContinued) context.fillRect(x - padding, y, padding, height);
    if (band.continues) context.fillRect(x + width, y, padding, height);
    context.fillStyle = fill;
    context.fillRect(x, y, width, height);
    context.fillStyle = border;
    context.fillRect(x, y + height - LINE_WIDTH, width, LINE_WIDTH);
  }

  context.strokeStyle = String(getCssVariable("--match-zero-width"));
  context.setLineDash([1, 2]);
  context.beginPath();
  for (const mark of marks) {
    const { x, y, height } = getBandRect(
      { ...mark, left: mark.x, right: mark.x },
      rowHeight,
      origin,
    );
    // Half a pixel further, a line covers whole pixels.
    context.moveTo(x + 0.5, y);
    context.lineTo(x + 0.5, y + height);
  }
  context.stroke();
}

function getBandRect(
  { left, right, top }: Pick<MatchBand, "left" | "right" | "top">,
  rowHeight: number,
  origin: { x: number; y: number },
) {
  const x = Math.round(left - origin.x);
  const y = Math.round(top + GAP - origin.y);
  return {
    x,
    y,
    // What takes no room is still found.
    width: Math.round(right - origin.x) - x || LINE_WIDTH,
    height: Math.round(top + rowHeight - GAP - origin.y) - y,
  };
}

/** Reads each colour once for a painting. */
function createColorReader(): (group: MatchGroup) => BandColors {
  const surface = getCssVariable("--color-surface-field");
  const known = new Map<number, BandColors>();
  return ({ groupNum, match }) => {
    const isAlternate = match % 2 === 1;
    const key = 2 * getMatchColorNumber(groupNum) + Number(isAlternate);
    let colors = known.get(key);
    if (!colors) {
      const fill = getMatchGroupColor(groupNum, isAlternate, "fill");
      colors = {
        fill,
        border: getMatchGroupColor(groupNum, isAlternate, "border"),
        fade: `color-mix(in srgb, ${fill} 60%, ${surface})`,
      };
      known.set(key, colors);
    }
    return colors;
  };
}
