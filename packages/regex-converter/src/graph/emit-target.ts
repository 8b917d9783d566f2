/*
 * Writes the target text by walking once through the places of the source where nodes or fragments
 * begin or end. The places are listed once, and each call of the writer reads the nodes' outputs
 * anew. At each place nodes close, others open, and then come replaced bodies and source
 * fragments. A cursor marks how much of the source is done, so that what lies inside a replaced
 * stretch is not written again.
 */
import type { Span } from "@sievelab/regex-parser";
import type { ConversionGraph, ConversionNode, SourceFragment } from "./conversion-graph.ts";

/** The target text of a graph, and who wrote what of it. */
export interface EmittedText {
  text: string;
  /** The stretch that each written node fills. */
  spans: ReadonlyMap<ConversionNode, Span>;
  /** Every stretch with the node that wrote it, in order. */
  pieces: readonly Piece[];
}

interface Piece extends Span {
  owner: ConversionNode;
}

/** What begins and ends at a place of the source. */
interface EmissionEvent {
  position: number;
  opening: ConversionNode[];
  closing: ConversionNode[];
  fragments: SourceFragment[];
}

/** Makes a function that writes the target text from the nodes' present outputs. */
export function targetWriter(graph: ConversionGraph): () => EmittedText {
  // Extents, parents and fragments are read here, so a node inserted later needs a new writer.
  const events = listEvents(graph);
  return () => writeTarget(graph, events);
}

function listEvents({ nodes, fragments }: ConversionGraph): EmissionEvent[] {
  const events = new Map<number, EmissionEvent>();
  const eventAt = (position: number) => {
    let event = events.get(position);
    if (!event) {
      event = { position, opening: [], closing: [], fragments: [] };
      events.set(position, event);
    }
    return event;
  };
  const depths = measureDepths(nodes);
  // Depth goes before order, since a parent can have the higher order: in "a+" the quantifier
  // comes after the a but encloses it, and both start at 0.
  const outermostFirst = (a: ConversionNode, b: ConversionNode) =>
    (depths.get(a) ?? 0) - (depths.get(b) ?? 0) || a.order - b.order;
  for (const node of [...nodes].sort(outermostFirst)) {
    eventAt(node.start).opening.push(node);
    // Adding at the front closes the innermost node first.
    eventAt(node.end).closing.unshift(node);
  }
  for (const fragment of fragments) eventAt(fragment.start).fragments.push(fragment);
  return [...events.values()].sort((a, b) => a.position - b.position);
}

function measureDepths(nodes: readonly ConversionNode[]): Map<ConversionNode, number> {
  const depths = new Map<ConversionNode, number>();
  for (const node of nodes) {
    const open: ConversionNode[] = [];
    let next: ConversionNode | undefined = node;
    while (next && !depths.has(next)) {
      open.push(next);
      next = next.parent;
    }
    // Only the root has no parent, so it gets 0 from -1; in "a+" the walk up from the a stops at
    // the root, then gives the quantifier 1 and the a 2.
    let depth = next ? (depths.get(next) ?? 0) : -1;
    for (const ancestor of open.reverse()) depths.set(ancestor, ++depth);
  }
  return depths;
}

function writeTarget(
  { source, root }: ConversionGraph,
  events: readonly EmissionEvent[],
): EmittedText {
  let text = "";
  // Up to here the source has been written or passed over.
  let cursor = 0;
  const spans = new Map<ConversionNode, Span>();
  const pieces: Piece[] = [];
  const write = (owner: ConversionNode, written: string) => {
    if (written === "") return;
    pieces.push({ owner, start: text.length, end: text.length + written.length });
    text += written;
  };
  const close = (node: ConversionNode) => {
    const span = spans.get(node);
    // A node that began inside a replaced stretch was never opened and has no span, so it writes
    // no closing either.
    if (!node.isActive || !span) return;
    write(node, node.output?.emission?.wrapper?.closing ?? "");
    span.end = text.length;
  };

  for (const { position, opening, closing, fragments } of events) {
    if (position < cursor) continue;
    write(root, source.slice(cursor, position));
    cursor = position;
    // What ends here closes before anything new opens, or neighbours would end up inside each
    // other.
    for (const node of closing) if (node.end > node.start) close(node);
    const heldBack: ConversionNode[] = [];
    for (const node of opening) {
      if (!node.isActive) continue;
      spans.set(node, { start: text.length, end: text.length });
      const emission = node.output?.emission;
      write(node, emission?.wrapper?.opening ?? "");
      if (typeof emission?.body !== "string") continue;
      // What has no extent, such as an anchor's place, is written before what begins behind it.
      if (node.end === node.start) write(node, emission.body);
      else heldBack.push(node);
      // Moves past the whole node, so its own fragments and the places inside it are skipped.
      cursor = Math.max(cursor, node.end);
    }
    for (const node of closing) if (node.end === node.start) close(node);
    for (const node of heldBack) {
      const body = node.output?.emission?.body;
      if (typeof body === "string") write(node, body);
    }
    for (const fragment of fragments) {
      const { owner, start, end } = fragment;
      if (!owner.isActive || start < cursor) continue;
      const body = owner.output?.emission?.body;
      // A body that is a map replaces single fragments; an empty text in it deletes its fragment,
      // while a missing entry keeps the source's spelling.
      const replacement = typeof body === "object" ? body.get(fragment) : undefined;
      write(owner, replacement ?? source.slice(start, end));
      cursor = end;
    }
  }
  // The root ends at the source's end, so the last event has already written any rest.
  return { text, spans, pieces };
}
