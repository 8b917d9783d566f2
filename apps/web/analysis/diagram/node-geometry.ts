/*
 * Computes where the parts of a diagram node go: its label, frame, children, and the tracks that
 * lead through them. The functions change the layouts they are given. Sizes come first, then
 * positions: a child has its own width, height and port before its parent frames it, and tracks
 * are drawn once the child stands in its final place. Coordinates are relative to the parent, so
 * moving a child moves all within it.
 */
import type { DiagramNode } from "./diagram-model.ts";
import { chevron, straight, trackPath } from "./track-path.ts";

/** All lengths in px. */
export interface Typography {
  fontSize: number;
  lineHeight: number;
}

export interface DiagramMetrics {
  typography: Typography;
  /** Of what stands on a repetition's track. */
  repeatTypography: Typography;
  spacing: { labelPaddingX: number; labelPaddingY: number; contentPadding: number; gap: number };
  measureLabel: (
    text: string,
    maximumWidth: number,
    typography: Typography,
  ) => { lines: string[]; width: number };
}

export interface Bounds {
  x: number;
  y: number;
  width: number;
  height: number;
  radius: number;
  /** Drawn in place of the box: the way around an optional node. */
  path?: string;
}

export interface DiagramTrack {
  path: string;
  /** Nothing gets here. */
  dashed?: boolean;
}

interface DiagramText {
  x: number;
  y: number;
  lines: string[];
  anchor: "start" | "middle";
}

/** A node's place relative to its parent, and what is drawn for it. */
export interface DiagramLayout {
  node: DiagramNode;
  x: number;
  y: number;
  width: number;
  height: number;
  /** The height at which tracks come in and go out. */
  port: number;
  /** A path through the node can go on behind it. */
  exits: boolean;
  label: Bounds;
  text: DiagramText;
  frame: Bounds | null;
  /** The tab that holds the name of a framed node. */
  header: string | null;
  decoration: string | null;
  tracks: DiagramTrack[];
  captions: DiagramText[];
  children: DiagramLayout[];
  typography: Typography;
}

export interface DiagramDrawing {
  pattern: DiagramLayout;
  definitions: DiagramLayout[];
  /** By token id, in coordinates of the drawing. */
  targets: Map<number, Bounds>;
  endpoints: { x: number; y: number; radius: number; track: string }[];
  width: number;
  height: number;
}

/** Places items one beneath the other; answers where the last one ends. */
export function stackVertically(items: DiagramLayout[], spacing: number, start: number): number {
  // Starting one spacing early puts the first item exactly at the start. With start 5, spacing 10
  // and heights 20 and 30, the items stand at 5 and 35, and the answer is 65.
  let bottom = start - spacing;
  for (const item of items) {
    item.y = bottom + spacing;
    bottom = item.y + item.height;
  }
  // Without items the bottom is still one spacing above the start; the maximum makes the answer
  // the start itself.
  return Math.max(bottom, start);
}

/** Puts a box around children that have their heights already. */
export function frameChildren(
  layout: DiagramLayout,
  children: DiagramLayout[],
  paddingX: number,
  paddingY: number,
  reserved = layout.label.height,
): void {
  layout.children = children;
  layout.height = reserved;
  // An empty box keeps its width and has only the reserved height. The maximum of no numbers below
  // would be -Infinity.
  if (children.length === 0) return;
  const right = Math.max(...children.map((child) => child.x + child.width));
  const bottom = Math.max(...children.map((child) => child.y + child.height));
  // The box may be wider already, for its label. With children reaching to 100 and a padding of 8
  // it gets at least 116, which moves them by 8; a box of 200 moves them by 50.
  layout.width = Math.max(layout.width, right + 2 * paddingX);
  layout.height = reserved + bottom + 2 * paddingY;
  for (const child of children) {
    // The children move as one group and keep their places relative to each other. The shift is
    // added to what they have, so framing the same children twice would move them twice.
    child.x += (layout.width - right) / 2;
    child.y += reserved + paddingY;
  }
}

/** Leads the track from the left edge through every branch to the right edge. */
export function joinBranches(layout: DiagramLayout, branches: DiagramLayout[], gap: number): void {
  const { width } = layout;
  // The first branch sets the height of the port, so there has to be at least one branch, and all
  // need their final places by now.
  const port = branches[0]!.y + branches[0]!.port;
  layout.port = port;
  layout.exits = branches.some(({ exits }) => exits);
  for (const branch of branches) {
    const line = branch.y + branch.port;
    const right = branch.x + branch.width;
    layout.tracks.push({ path: trackPath([0, port], [branch.x, line]) });
    // A branch that cannot be left still gets its track in, but none out.
    if (!branch.exits) continue;
    // A short branch runs level until one gap before the edge and only then turns to the port. In
    // a width of 100 with a gap of 10, a branch that ends at 60 goes straight on to 90.
    const turn = Math.max(right, width - gap);
    layout.tracks.push({ path: trackPath([right, line], [turn, line], [width, port]) });
  }
}

/** A lookahead hangs over the track and is entered from its start, a lookbehind under it from its end. */
export function layoutAssertion(
  layout: DiagramLayout,
  isBehind: boolean,
  child: DiagramLayout,
  { spacing: { gap, contentPadding, labelPaddingY } }: DiagramMetrics,
): void {
  frameChildren(layout, [child], gap, contentPadding);
  // These are the sizes of the box alone; they have to be read before the layout takes the larger
  // ones that include the track.
  const { width: innerWidth, height: innerHeight, label } = layout;
  // With a box 60 high, a gap of 16 and a padding of 6, a lookahead has its track at 76 below the
  // box, a lookbehind at 6 with the box from 22 on. Both are 82 high.
  const port = isBehind ? labelPaddingY : innerHeight + gap;
  label.x = gap;
  label.y = isBehind ? port + gap : 0;
  layout.frame = { x: label.x, y: label.y, width: innerWidth, height: innerHeight, radius: 8 };
  const width = innerWidth + 2 * gap;
  Object.assign(layout, { port, width, height: innerHeight + gap + labelPaddingY });
  child.x += gap;
  child.y += label.y;

  const line = child.y + child.port;
  const [near, far] = isBehind
    ? [child.x + child.width, child.x]
    : [child.x, child.x + child.width];
  const branch = isBehind ? width - gap / 2 : gap / 2;
  // The inner track ends half a gap inside the frame and does not return to the main one.
  const end = isBehind ? 1.5 * gap : width - 1.5 * gap;
  layout.tracks.push(
    { path: straight([0, port], [width, port]) },
    { path: trackPath([branch, port], [branch, line], [near, line]) },
  );
  // The far side of a lookbehind is the left edge of its child, where tracks come in, so this
  // piece does not depend on whether the child can be left.
  if (isBehind || child.exits) {
    layout.tracks.push({ path: straight([far, line], [end, line]) + chevron("right", end, line) });
  }
  // A diamond, 10 px across, centred where the branch leaves the track.
  layout.decoration = `M${branch - 5} ${port}l5 -5 5 5 -5 5Z`;
}

export function layoutRepeat(
  layout: DiagramLayout,
  { minimum, maximum, behavior }: Extract<DiagramNode, { kind: "repeat" }>,
  child: DiagramLayout,
  { spacing: { gap, contentPadding } }: DiagramMetrics,
): void {
  const { label, tracks } = layout;
  const add = (path: string) => tracks.push({ path });
  layout.width = label.width + 2 * gap;
  // The child is never matched, so the track passes through the label alone and none leads to the
  // child in the frame below.
  if (maximum === 0) {
    frameChildren(layout, [child], gap, contentPadding, gap + label.height);
    label.x = (layout.width - label.width) / 2;
    layout.port = label.height / 2;
    add(straight([0, layout.port], [label.x, layout.port]));
    add(straight([label.x + label.width, layout.port], [layout.width, layout.port]));
    return;
  }

  const isOptional = minimum === 0;
  const isPlainOptional = isOptional && maximum === 1;
  // Going around again takes a child that can be left and a maximum other than one.
  const loops = child.exits && maximum !== 1;
  if (loops || isPlainOptional) {
    frameChildren(layout, [child], gap, contentPadding, isOptional ? gap : 0);
    label.x = (layout.width - label.width) / 2;
    joinBranches(layout, [child], gap);
  } else {
    const { port } = layout;
    label.x = gap;
    // The port lies low enough for the tallest of the three. With a gap of 16, a padding of 8, a
    // child port of 12, a label 20 high and an earlier port of 10, an optional node has it at 16 +
    // 20 = 36.
    layout.port =
      (isOptional ? gap : 0) + Math.max(contentPadding + child.port, label.height / 2, port);
    label.y = layout.port - label.height / 2;
    child.x = label.width + 2 * gap;
    child.y = layout.port - child.port;
    layout.children = [child];
    layout.width = child.x + child.width + gap;
    layout.height = Math.max(child.y + child.height, label.y + label.height);
    layout.exits = child.exits;
    add(straight([0, layout.port], [label.x, layout.port]));
    add(straight([label.x + label.width, layout.port], [child.x, layout.port]));
    if (child.exits) add(straight([layout.width - gap, layout.port], [layout.width, layout.port]));
  }

  const { width, port } = layout;
  if (isOptional) {
    // The way around leads on even when the child itself cannot be left.
    layout.exits = true;
    const bypass = trackPath([0, port], [gap, gap / 2], [width - gap, gap / 2], [width, port]);
    add(bypass);
    // A plain optional node shows no label box: the way around stands in for it, and its bounds
    // cover the area above the port.
    if (isPlainOptional) Object.assign(label, { x: 0, y: 0, width, height: port, path: bypass });
  }
  const side = width - gap / 2;
  // Halfway between the port and the line of the loop, which is why it is computed before the
  // label adds to the height. With port 30, height 60 and a label of 20, the line is at 70 and the
  // middle at 50.
  const middle = (port + layout.height + label.height / 2) / 2;
  if (loops) {
    label.y = layout.height;
    layout.height += label.height;
    const line = label.y + label.height / 2;
    add(trackPath([width - gap, port], [side, port], [side, line], [label.x + label.width, line]));
    add(trackPath([label.x, line], [gap / 2, line], [gap / 2, port], [gap, port]));
  }

  // A fixed count such as {3} leaves no choice between going on and going around, so it gets no
  // arrow.
  if (behavior === "normal" && loops && minimum !== maximum) add(chevron("down", side, middle));
  if (behavior === "lazy" && isOptional) add(chevron("right", 1.5 * gap, gap / 2));
  if (behavior === "possessive") {
    // An optional node has its mark just before the child, where the way around has parted
    // already; otherwise it stands at the way out.
    const x = isOptional ? child.x - gap / 4 : width - gap / 4;
    if (isOptional || (!loops && child.exits)) add(chevron("right", x, port, true));
    if (loops) add(chevron("down", side, middle, true));
  }
}
