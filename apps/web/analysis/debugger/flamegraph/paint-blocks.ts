/*
 * Paints one frame of the chart, row by row, for the depths that the scroll offset brings into
 * sight. Each row is laid down as a picture of columns first, and the blocks wide enough for a box
 * are drawn over it with border and label. With a selection, everything but the block, its
 * ancestors and its descendants fades. This relies on the order of the blocks: the descendants of
 * a block follow it directly, each at a greater depth.
 */
import type { TraceView } from "../trace/trace-view.ts";
import type { BlockLabels } from "./block-labels.ts";
import type { EventWindow } from "./event-window.ts";
import type { FlamegraphTheme } from "./flamegraph-theme.ts";
import { paintLabel } from "./paint-label.ts";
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
  // Exclusive, and rounded up so that rows cut off at an edge are drawn too: with rows of 30, an
  // offset of 45 and a height of 100, depths 1 to 4 are painted.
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
  /**
   * Exclusive.
   */
  end: number;
}

function findRelatives({ blocks }: TraceView, selected: number | null): Relatives | null {
  if (selected === null) return null;
  const ancestors: number[] = [];
  // A parent of -1 ends the chain. Filing the ancestors by depth lets `paintBlock` test a block
  // with a single lookup.
  for (let at = blocks.parent[selected]!; at !== -1; at = blocks.parent[at]!) {
    ancestors[blocks.depth[at]!] = at;
  }
  // The first block that is no deeper ends the range. If block 4 has depth 2 and those after it
  // have 3, 4, 3 and 2, `end` is 8.
  let end = selected + 1;
  while (end < blocks.length && blocks.depth[end]! > blocks.depth[selected]!) end++;
  return { selected, ancestors, end };
}

const UNRELATED_OPACITY = 0.5;
/** Its letters stay legible. */
const UNRELATED_LABEL_OPACITY = 0.75;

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
  // The whole row is drawn faded, then the part that belongs to the selection is drawn over it at
  // full strength.
  context.globalAlpha = relatives ? UNRELATED_OPACITY : 1;
  paintColumns(context, image, y, height);
  context.globalAlpha = 1;
  if (image && relatives) {
    const related = rows.createPartPicture(depth, relatives.selected, relatives.end);
    paintColumns(context, related.image, y, height);
  }
  for (const block of boxes) paintBlock(context, scene, block, y, relatives);
  const isNarrow = selected !== null && scene.view.blocks.depth[selected] === depth;
  // A selected block too narrow for the row's boxes still gets one, drawn last so that no
  // neighbour covers it.
  if (isNarrow && !boxes.includes(selected)) paintBlock(context, scene, selected, y, relatives);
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
  // In a window of 100 to 300 on 800 pixels, event 150 lies at 200.
  const toX = (event: number) => ((event - events.start) * width) / (events.end - events.start);
  // The box is cut to the chart on both sides, so the label is laid out in the part that can be
  // seen.
  const x = Math.max(0, toX(start[block]!));
  const height = theme.rowHeight - theme.gap;
  const box = { x, y, width: Math.min(width, toX(end[block]!)) - x, height };
  const isMarked = block === scene.selected || block === scene.hovered;
  // A box under a pixel wide is left to the columns below it, unless it is selected or hovered.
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
  // Fills the same path a second time, so the outcome's colour stays visible between the lines.
  if (inAssertion[block]) {
    context.fillStyle = getHatching(context, theme);
    context.fill();
  }
  // A line is centred on its path. Twice the inset makes it reach exactly to the edge of the box:
  // 2 pixels wide when marked, otherwise 0.5.
  context.lineWidth = 2 * inset;
  context.strokeStyle = isMarked ? theme.action : theme.border;
  context.stroke();
  const label = box.width > 2 * theme.padding ? labels.getLabel(block) : null;
  const part = label && isAncestor ? labels.getRelatedPart(label) : null;
  // The letters of a faded box are drawn stronger than the box itself.
  if (context.globalAlpha < 1) context.globalAlpha = UNRELATED_LABEL_OPACITY;
  if (label) paintLabel(context, theme, box, label, part);
  // The context is shared, so the opacity must not carry over to the next block or row.
  context.globalAlpha = 1;
}

/**
 * Kept between frames, and made again only when the border colour changes, as it does with another
 * theme.
 */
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
    // The middle line is the tile's diagonal. The other two only touch its corners, where they
    // fill in what the neighbouring tiles' lines would lack, so the lines run on without notches.
    for (const x of [-6, 0, 6]) {
      lines.moveTo(x - 1, 7);
      lines.lineTo(x + 7, -1);
    }
    lines.stroke();
    hatching = { color: border, pattern: context.createPattern(tile, "repeat")! };
  }
  return hatching.pattern;
}
