import type { TraceView } from "../trace/trace-view.ts";
import type { BlockLabel, BlockLabels } from "./block-labels.ts";
import type { EventWindow } from "./event-window.ts";
import type { FlamegraphTheme } from "./flamegraph-theme.ts";
import { paintColumns } from "./pixel-columns.ts";
import type { RowPictures } from "./row-pictures.ts";

/** What the chart shows: events from left to right, depths from the top down. */
export interface FlamegraphScene {
  view: TraceView;
  theme: FlamegraphTheme;
  events: EventWindow;
  /** Of these events over this width. */
  rows: RowPictures;
  /** How far the rows are scrolled, in pixels. */
  scrollTop: number;
  width: number;
  height: number;
  selected: number | null;
  hovered: number | null;
  labels: BlockLabels;
}

/** Draws the rows in sight. */
export function paintBlocks(context: CanvasRenderingContext2D, scene: FlamegraphScene): void {
  const { view, theme, scrollTop, width, height } = scene;
  context.clearRect(0, 0, width, height);
  const relatives = findRelatives(view, scene.selected);
  const last = Math.ceil((scrollTop + height) / theme.rowHeight);
  for (let depth = Math.floor(scrollTop / theme.rowHeight); depth < last; depth++) {
    paintRow(context, scene, depth, relatives);
  }
}

/** What belongs to the selected block: its ancestors, and the blocks from itself to `end`. */
interface Relatives {
  selected: number;
  /** By their depth. */
  ancestors: number[];
  end: number;
}

function findRelatives({ blocks }: TraceView, selected: number | null): Relatives | null {
  if (selected === null) return null;
  const ancestors: number[] = [];
  for (let at = blocks.parent[selected]!; at !== -1; at = blocks.parent[at]!) {
    ancestors[blocks.depth[at]!] = at;
  }
  let end = selected + 1;
  while (end < blocks.length && blocks.depth[end]! > blocks.depth[selected]!) end++;
  return { selected, ancestors, end };
}

const UNRELATED_OPACITY = 0.5;

function paintRow(
  context: CanvasRenderingContext2D,
  scene: FlamegraphScene,
  depth: number,
  relatives: Relatives | null,
): void {
  const { theme, rows, selected } = scene;
  const y = depth * theme.rowHeight - scene.scrollTop;
  const height = theme.rowHeight - theme.gap;
  const { boxes, image } = rows.getRowPicture(depth);
  context.globalAlpha = relatives ? UNRELATED_OPACITY : 1;
  paintColumns(context, image, y, height);
  context.globalAlpha = 1;
  if (image && relatives) {
    const related = rows.createPartPicture(depth, relatives.selected, relatives.end);
    paintColumns(context, related.image, y, height);
  }
  for (const block of boxes) paintBlock(context, scene, block, y, relatives);
  const isNarrow = selected !== null && scene.view.blocks.depth[selected] === depth;
  if (isNarrow && !boxes.includes(selected)) paintBlock(context, scene, selected, y, relatives);
}

interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

function paintBlock(
  context: CanvasRenderingContext2D,
  scene: FlamegraphScene,
  block: number,
  y: number,
  relatives: Relatives | null,
): void {
  const { theme, view, labels, events, width } = scene;
  const { start, end, depth, outcome, inAssertion } = view.blocks;
  const toX = (event: number) => ((event - events.start) * width) / (events.end - events.start);
  const x = Math.max(0, toX(start[block]!));
  const height = theme.rowHeight - theme.gap;
  const box = { x, y, width: Math.min(width, toX(end[block]!)) - x, height };
  const isMarked = block === scene.selected || block === scene.hovered;
  if (box.width < 1 && !isMarked) return;

  const isAncestor = relatives?.ancestors[depth[block]!] === block;
  const isRelated =
    !relatives || isAncestor || (block >= relatives.selected && block < relatives.end);
  context.globalAlpha = isMarked || isRelated ? 1 : UNRELATED_OPACITY;
  context.beginPath();
  // The line lies inside, so that neighbours keep theirs.
  const inset = isMarked ? 1 : 0.25;
  context.roundRect(
    x + inset,
    y + inset,
    Math.max(0, box.width - 2 * inset),
    height - 2 * inset,
    theme.radius,
  );
  context.fillStyle = theme.fills[outcome[block]!]!;
  context.fill();
  if (inAssertion[block]) {
    context.fillStyle = getHatching(context, theme);
    context.fill();
  }
  context.lineWidth = 2 * inset;
  context.strokeStyle = isMarked ? theme.action : theme.border;
  context.stroke();
  const label = box.width > 2 * theme.padding ? labels.getLabel(block) : null;
  if (label)
    paintLabel(context, theme, label, box, isAncestor ? labels.getRelatedPart(label) : null);
  context.globalAlpha = 1;
}

let hatching: { color: string; pattern: CanvasPattern } | undefined;

/** Diagonal lines: an assertion only looks at the text. */
function getHatching(
  context: CanvasRenderingContext2D,
  { border }: FlamegraphTheme,
): CanvasPattern {
  if (hatching?.color !== border) {
    const tile = new OffscreenCanvas(6, 6);
    const lines = tile.getContext("2d")!;
    lines.strokeStyle = border;
    lines.globalAlpha = 0.5;
    for (const x of [-6, 0, 6]) {
      lines.moveTo(x - 1, 7);
      lines.lineTo(x + 7, -1);
    }
    lines.stroke();
    hatching = { color: border, pattern: context.createPattern(tile, "repeat")! };
  }
  return hatching.pattern;
}

/** Cuts a text to the room that it has. */
function fitText(
  context: CanvasRenderingContext2D,
  { characterWidth }: FlamegraphTheme,
  text: string,
  room: number,
): string {
  const most = Math.floor(room / characterWidth);
  if (text.length <= most || context.measureText(text).width <= room) return text;
  return most < 2 ? "" : `${text.slice(0, most - 1)}…`;
}

/** `part` is the piece of the label on which the selected block works. */
function paintLabel(
  context: CanvasRenderingContext2D,
  theme: FlamegraphTheme,
  label: BlockLabel,
  box: Box,
  part: ReturnType<BlockLabels["getRelatedPart"]>,
): void {
  const x = box.x + theme.padding;
  const room = box.width - 2 * theme.padding;
  const middle = box.y + box.height / 2;
  context.font = label.isHeading ? theme.headingFont : theme.codeFont;
  context.textBaseline = "middle";
  context.fillStyle = theme.text;
  const text = fitText(context, theme, label.text, room);
  // A character from another font may be wider: the last argument presses the text into its room.
  context.fillText(text, x, middle + 1, room);
  const underline = (from: number, width: number) => {
    context.fillStyle = theme.backtrack;
    context.fillRect(from, middle + 0.65 * theme.rowHeight - theme.padding - theme.gap, width, 2);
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
