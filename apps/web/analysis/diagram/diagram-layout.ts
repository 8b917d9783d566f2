/*
 * Turns a diagram model into boxes, text positions and tracks. layoutDiagram lays out the pattern
 * and its definitions; layoutNode measures a node's label, lets layoutByKind size the node and
 * place its contents, then adds frame, header and text, and the two call each other down the tree.
 * Places are relative to the parent, so a finished node can still be moved as a whole. A port is
 * the height at which the track meets a node, and exits tells whether the track goes on behind it.
 * Absolute bounds are collected last, once the margins are in.
 */
import type { DiagramModel, DiagramNode, DiagramNodeInfo } from "./diagram-model.ts";
import {
  type Bounds,
  type DiagramDrawing,
  type DiagramLayout,
  type DiagramMetrics,
  frameChildren,
  joinBranches,
  layoutAssertion,
  layoutRepeat,
  stackVertically,
} from "./node-geometry.ts";
import { type Point, straight } from "./track-path.ts";

/**
 * Has to hold the rings, which reach RING_DISTANCE + RING_RADIUS = 24 beyond the pattern's sides.
 */
const MARGIN_X = 32;
const MARGIN_Y = 16;
const RING_RADIUS = 4;
const RING_DISTANCE = 20;

/** The widest label, in font sizes. */
const WIDEST_LABEL = 25;
const WIDEST_REPEAT_LABEL = 12;

/** Gives everything in a diagram its place; null when the pattern has an error. */
export function layoutDiagram(model: DiagramModel, metrics: DiagramMetrics): DiagramDrawing | null {
  if (!model.root) return null;
  const known = new Map<string, ReturnType<DiagramMetrics["measureLabel"]>>();
  // Remembers measurements for this one drawing. The text comes last in the key, so colons inside
  // it cannot make two keys equal. Nodes with the same text share one result, so its lines must
  // not be changed in place.
  const measureLabel: DiagramMetrics["measureLabel"] = (text, width, typography) => {
    const key = `${width}:${typography.fontSize}:${typography.lineHeight}:${text}`;
    const measured = known.get(key) ?? metrics.measureLabel(text, width, typography);
    known.set(key, measured);
    return measured;
  };
  const context = { ...metrics, measureLabel };
  const pattern = layoutNode(model.root, context);
  const definitions = model.definitions.map((definition) => layoutNode(definition, context));
  const { gap } = metrics.spacing;
  // Still without margins: a pattern 38.75 high with a gap of 24 puts the first definition at
  // 86.75.
  const bottom =
    definitions.length === 0
      ? pattern.height
      : stackVertically(definitions, 2 * gap, pattern.height + 2 * gap);
  const targets = new Map<number, Bounds>();
  // Only the outermost layouts get the margin, as their children are placed relative to them. It
  // has to be added before the targets are collected, or these would be off by the margin.
  for (const layout of [pattern, ...definitions]) {
    layout.x += MARGIN_X;
    layout.y += MARGIN_Y;
    collectTargets(layout, 0, 0, targets);
  }
  return {
    pattern,
    definitions,
    targets,
    endpoints: diagramEndpoints(pattern),
    width: Math.max(...[pattern, ...definitions].map(({ width }) => width)) + 2 * MARGIN_X,
    height: bottom + 2 * MARGIN_Y,
  };
}

/** The rings at both ends, in the pattern's coordinates. */
function diagramEndpoints(pattern: DiagramLayout): DiagramDrawing["endpoints"] {
  const { width, port, exits } = pattern;
  // The track stops at the ring's edge, not at its centre: 20 - 4 = 16 from the pattern.
  const toRing = RING_DISTANCE - RING_RADIUS;
  const start = { x: -RING_DISTANCE, y: port, track: straight([-toRing, port], [0, port]) };
  const end = {
    x: width + RING_DISTANCE,
    y: port,
    track: straight([width, port], [width + toRing, port]),
  };
  return (exits ? [start, end] : [start]).map((ring) => ({ ...ring, radius: RING_RADIUS }));
}

/** Inner nodes come last: their targets win over those around them. */
function collectTargets(
  { node, x, y, width, height, frame, label, children }: DiagramLayout,
  outerX: number,
  outerY: number,
  targets: Map<number, Bounds>,
): void {
  const [left, top] = [outerX + x, outerY + y];
  const add = (info: DiagramNodeInfo | null | undefined, bounds: Bounds) => {
    for (const id of info?.tokenIds ?? []) {
      targets.set(id, { ...bounds, x: left + bounds.x, y: top + bounds.y });
    }
  };
  // An alternative is marked over its whole box, a node only over its frame or label. An id found
  // in both ends up with the second.
  add(node.branchInfo, { x: 0, y: 0, width, height, radius: 8 });
  add(node.info, frame ?? label);
  for (const child of children) collectTargets(child, left, top, targets);
}

/**
 * Lays out one node with its own corner at 0, 0; the caller moves it into place. Inside a set,
 * inSet is handed down to all descendants, which then lose their tracks, because a set's members
 * are not passed one after another.
 */
function layoutNode(node: DiagramNode, metrics: DiagramMetrics, inSet = false): DiagramLayout {
  const isRepeat = node.kind === "repeat";
  const typography = isRepeat ? metrics.repeatTypography : metrics.typography;
  const { labelPaddingX, labelPaddingY, gap } = metrics.spacing;
  const widest = (isRepeat ? WIDEST_REPEAT_LABEL : WIDEST_LABEL) * typography.fontSize;
  const { lines, width } = metrics.measureLabel(node.label ?? "", widest, typography);
  const hasLabel = lines.length > 0;
  // Rounded up before padding: a width of 25.2 becomes 26 + 2 * 12 = 50. Without a label both
  // sizes are 0, so the node takes up only what its contents need.
  const labelWidth = hasLabel ? Math.ceil(width) + 2 * labelPaddingX : 0;
  const labelHeight = hasLabel ? lines.length * typography.lineHeight + 2 * labelPaddingY : 0;
  const layout: DiagramLayout = {
    node,
    x: 0,
    y: 0,
    width: labelWidth,
    height: labelHeight,
    port: 0,
    exits: true,
    label: { x: 0, y: 0, width: labelWidth, height: labelHeight, radius: 8 },
    text: { x: 0, y: 0, lines, anchor: "middle" },
    frame: null,
    header: null,
    decoration: null,
    tracks: [],
    captions: [],
    children: [],
    typography,
  };
  // Has to run before the frame is made, which copies the final width and height.
  layoutByKind(layout, metrics, inSet || node.kind === "set");
  if (inSet) layout.tracks = [];

  // Frame, tab and text.
  const { label } = layout;
  const isFramed =
    ["atom", "group", "set", "conditional", "definition"].includes(node.kind) ||
    (node.kind === "catalog" && hasLabel);
  if (isFramed)
    layout.frame = { x: 0, y: 0, width: layout.width, height: layout.height, radius: 8 };
  const { frame, text } = layout;
  // Settled before the label's radius below, which copies it. Half the height gives assertions
  // fully round ends.
  if (frame && node.kind === "atom") {
    frame.radius = node.tone === "assertion" ? frame.height / 2 : node.tone === "reference" ? 4 : 8;
  }
  // Keeps the text clear of the mark at the right end. A seven-character label at size 14 is 83
  // wide and its atom 107; the text is centred in the 83, at 41.5.
  const terminalWidth = node.kind === "atom" && node.terminal ? gap : 0;
  if (!isRepeat) label.width = (frame?.width ?? layout.width) - terminalWidth;
  if (!label.path) label.radius = frame?.radius ?? 8;
  const hasHeader = frame !== null && node.kind !== "atom";
  if (hasHeader) {
    const { width: w, height: h, radius: r } = label;
    layout.header = `M0 ${r}A${r} ${r} 0 0 1 ${r} 0H${w - r}A${r} ${r} 0 0 1 ${w} ${r}V${h}H0Z`;
  }
  text.anchor = hasHeader ? "start" : "middle";
  text.x = hasHeader ? labelPaddingX : label.width / 2;
  // The first line's baseline. One line of 22.75 with a padding of 8 gives 38.75 / 2 + 4.9 =
  // 24.275, and further lines leave it there, since the box grows by as much as is subtracted.
  text.y =
    (labelHeight - (lines.length - 1) * typography.lineHeight) / 2 + 0.35 * typography.fontSize;
  return layout;
}

/**
 * Fills in size, port, exits, children and tracks for each kind. On entry the layout has the size
 * of its label alone.
 */
function layoutByKind(layout: DiagramLayout, metrics: DiagramMetrics, inSet: boolean): void {
  const { node, label } = layout;
  const { gap, contentPadding, labelPaddingX, labelPaddingY } = metrics.spacing;
  const layOut = (child: DiagramNode) => layoutNode(child, metrics, inSet);
  const addStraight = (from: Point, to: Point, dashed?: boolean) =>
    layout.tracks.push({ path: straight(from, to), dashed });

  switch (node.kind) {
    case "empty":
      Object.assign(layout, { width: 2 * gap, height: gap, port: gap / 2 });
      addStraight([0, gap / 2], [2 * gap, gap / 2]);
      return;

    case "atom": {
      layout.width = Math.max(2 * gap, label.width) + (node.terminal ? gap : 0);
      layout.port = label.height / 2;
      layout.exits = !node.terminal;
      const [x, y] = [layout.width - labelPaddingX, layout.port];
      if (node.terminal === "fail") layout.decoration = `M${x - 5} ${y - 5}l10 10m0 -10l-10 10`;
      if (node.terminal === "accept") layout.decoration = `M${x - 6} ${y}l4 5 8 -10`;
      return;
    }

    case "sequence": {
      layout.children = node.children.map(layOut);
      // The lowest port sets the line for all, so no child gets a negative y and the tracks
      // between them stay level.
      layout.port = Math.max(...layout.children.map(({ port }) => port));
      // Starts a gap to the left, so the first child lands at 0 and the check below draws no track
      // in front of it. Children 50 and 50 wide stand at 0 and 74, with a track from 50 to 74.
      let right = -gap;
      for (const child of layout.children) {
        child.x = right + gap;
        child.y = layout.port - child.port;
        if (right > 0) addStraight([right, layout.port], [child.x, layout.port], !layout.exits);
        // Updated only after the track into the child is drawn: the way to a failing item stays
        // solid, and each later one is dashed.
        layout.exits &&= child.exits;
        right = child.x + child.width;
        layout.height = Math.max(layout.height, child.y + child.height);
      }
      layout.width = right;
      return;
    }

    case "choice": {
      const children = node.children.map(layOut);
      stackVertically(children, contentPadding, 0);
      frameChildren(layout, children, gap, 0);
      joinBranches(layout, children, gap);
      return;
    }

    case "group": {
      const child = layOut(node.child);
      frameChildren(layout, [child], contentPadding, contentPadding);
      joinBranches(layout, [child], gap);
      return;
    }

    case "definition":
      frameChildren(layout, [layOut(node.child)], contentPadding, contentPadding);
      return;

    case "scan": {
      frameChildren(layout, [layOut(node.child)], contentPadding, contentPadding);
      const { width, height } = layout;
      // Set here because the node grows below its frame: with a gap of 24 and a padding of 8, the
      // track runs 24 under the frame and the node ends 32 under it.
      layout.frame = { x: 0, y: 0, width, height, radius: 8 };
      layout.port = height + gap;
      layout.height = layout.port + labelPaddingY;
      addStraight([0, layout.port], [width, layout.port]);
      addStraight([width / 2, height], [width / 2, layout.port], true);
      return;
    }

    case "set":
    case "catalog": {
      const isSet = node.kind === "set";
      // A catalog without a label gets no frame, so it needs no padding either.
      const padding = isSet || node.label !== null ? contentPadding : 0;
      const children = node.children.map(layOut);
      stackVertically(children, isSet ? labelPaddingY : contentPadding, 0);
      frameChildren(layout, children, padding, padding);
      layout.port = isSet ? layout.height / 2 : 0;
      return;
    }

    case "assertion":
      layoutAssertion(layout, node.direction === "behind", layOut(node.child), metrics);
      return;

    case "conditional": {
      const condition = node.condition && layOut(node.condition);
      const branches = node.branches.map(layOut);
      const { fontSize, lineHeight } = layout.typography;
      const captions = node.branchLabels.map((text) =>
        metrics.measureLabel(text, WIDEST_LABEL * fontSize, layout.typography),
      );
      const captionHeight =
        Math.max(...captions.map(({ lines }) => lines.length)) * lineHeight + labelPaddingY;
      // A caption can be wider than its branch: "Yes" at 25.2 asks for 26 + 2 * 24 = 74.
      layout.width = Math.max(
        layout.width,
        ...captions.map(({ width }) => Math.ceil(width) + 2 * gap),
      );
      // Leaves room for the first caption, and for the condition with a gap if there is one. The
      // spacing between the branches likewise includes a caption's height.
      const top = captionHeight + (condition ? condition.height + gap : 0);
      stackVertically(branches, contentPadding + captionHeight, top);
      const children = condition ? [condition, ...branches] : branches;
      frameChildren(layout, children, gap, contentPadding);
      branches.forEach((branch, index) => {
        const { lines, width } = captions[index]!;
        // Moves a narrow branch left until its caption, which starts at the same x, ends a gap
        // before the right edge. This must come before joinBranches, so that the tracks meet the
        // branch where it finally stands.
        branch.x = Math.min(branch.x, layout.width - gap - width);
        const y = branch.y - captionHeight + fontSize;
        layout.captions.push({ x: branch.x, y, lines, anchor: "start" });
      });
      if (condition) {
        const middle = condition.x + condition.width / 2;
        const bottom = condition.y + condition.height;
        addStraight([middle, bottom], [middle, branches[0]!.y - captionHeight], true);
      }
      // The condition is left out: it is tested, but the track does not lead through it.
      joinBranches(layout, branches, gap);
      return;
    }

    case "repeat":
      layoutRepeat(layout, node, layOut(node.child), metrics);
  }
}
