import type { BlockLabel, LabelPart } from "./block-labels.ts";
import type { FlamegraphTheme } from "./flamegraph-theme.ts";

/** Cuts a text to the room that it has; where that would cut what counts, only this is left. */
function fitText(
  context: CanvasRenderingContext2D,
  { characterWidth }: FlamegraphTheme,
  { text, shortText }: BlockLabel,
  room: number,
): string {
  const most = Math.floor(room / characterWidth);
  if (text.length <= most || context.measureText(text).width <= room) return text;
  const start = text.slice(0, Math.max(most - 1, 0));
  if (shortText !== undefined && !start.includes(shortText)) {
    return most < shortText.length ? "" : shortText;
  }
  return most < 2 ? "" : `${start}…`;
}

interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Writes a label into its block. `part` is the piece of it on which the selected block works. */
export function paintLabel(
  context: CanvasRenderingContext2D,
  theme: FlamegraphTheme,
  box: Box,
  label: BlockLabel,
  part: LabelPart | null,
): void {
  const x = box.x + theme.padding;
  const room = box.width - 2 * theme.padding;
  context.font = label.isHeading ? theme.headingFont : theme.codeFont;
  context.textBaseline = "middle";
  context.fillStyle = theme.text;
  const text = fitText(context, theme, label, room);
  // A character from another font may be wider: the last argument presses the text into its room.
  context.fillText(text, x, box.y + box.height / 2 + 1, room);
  const underline = (from: number, width: number) => {
    context.fillStyle = theme.backtrack;
    context.fillRect(from, box.y + box.height - theme.padding, width, 2);
  };
  if (label.isGivenBack) underline(x, Math.min(room, context.measureText(text).width));
  if (!part || part.start >= text.length) return;
  const partX = x + context.measureText(text.slice(0, part.start)).width;
  const partWidth = context.measureText(text.slice(part.start, part.end)).width;
  if (part.isGivenBack) underline(partX, partWidth);
  context.strokeStyle = theme.action;
  context.lineWidth = 2;
  context.strokeRect(partX - 2, box.y + 3, partWidth + 4, box.height - 6);
}
