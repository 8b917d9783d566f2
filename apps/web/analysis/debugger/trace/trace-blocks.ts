import { DEBUG_TRACE_EVENT_KINDS, type DebugTrace, getCodes } from "../../../engines/index.ts";
import { type Columns, createColumns, growColumns } from "./columns.ts";
import {
  type CallFrame,
  type ContainerPlace,
  createPlaceFinder,
  type PlaceFinder,
} from "./container-places.ts";
import type { PatternNode, PatternSourceEntry, PatternSourceMap } from "./pattern-source-map.ts";
import { SEGMENT_COLUMNS, TRACE_OUTCOMES, type TraceSegments } from "./trace-segments.ts";

export const TRACE_BLOCK_KINDS = [
  "attempt",
  "group",
  "assertion",
  "sequence",
  "call",
  "item",
  "backtrack",
] as const;
export type TraceBlockKind = (typeof TRACE_BLOCK_KINDS)[number];

const BLOCK_COLUMNS = [
  ...SEGMENT_COLUMNS,
  "parent",
  "depth",
  "kind",
  "inAssertion",
  "assertionStart",
] as const;

/**
 * The blocks in the order in which they were made, parents first. `parent` is an index, `kind` and
 * `outcome` are indexes into their lists of names.
 */
export type TraceBlocks = Columns<(typeof BLOCK_COLUMNS)[number]>;

const blockKinds = getCodes(TRACE_BLOCK_KINDS);
const {
  accepted: ACCEPTED,
  continued: CONTINUED,
  failed: FAILED,
  backtrack: BACKTRACK,
} = getCodes(TRACE_OUTCOMES);
const { attempt: ATTEMPT, item: ITEM, match: MATCH } = getCodes(DEBUG_TRACE_EVENT_KINDS);

/** A block to which more may still be added. */
interface OpenContainer {
  place: ContainerPlace;
  block: number;
  /** The latest segment of its own. */
  latest: number;
}

/**
 * Places the segments in the tree: the containers that the pattern has there, and a leaf for each
 * operation. A container ends where the pattern leaves it.
 */
export function buildTraceBlocks(
  trace: DebugTrace,
  segments: TraceSegments,
  sourceMap: PatternSourceMap,
): TraceBlocks {
  const { events, paths } = trace;
  const places = createPlaceFinder(paths, sourceMap);
  const tree = new BlockTree(events, segments, places);
  for (let segment = 0, event = 0; segment < segments.length; segment++) {
    // The end of the pattern is no segment, but ends a call.
    for (; event < segments.start[segment]!; event++) {
      if (events.sourceLength[event] !== 0) continue;
      places.getCall(events.pathId[event]!, events.sourceOffset[event]!);
    }
    const offset = segments.sourceOffset[segment]!;
    const entry = segments.sourceLength[segment] === -1 ? undefined : sourceMap[offset];
    if (events.kind[event] === ATTEMPT) tree.beginAttempt(segment);
    else if (entry) tree.place(segment, entry);
  }
  return tree.finish();
}

class BlockTree {
  readonly #events: DebugTrace["events"];
  readonly #segments: TraceSegments;
  readonly #places: PlaceFinder;
  readonly #blocks: TraceBlocks;
  /** From the attempt inwards. */
  readonly #stack: OpenContainer[] = [];
  /** The latest segment that counts for every open container. */
  #latest = 0;

  constructor(events: DebugTrace["events"], segments: TraceSegments, places: PlaceFinder) {
    this.#events = events;
    this.#segments = segments;
    this.#places = places;
    this.#blocks = createColumns(BLOCK_COLUMNS, Math.max(1024, segments.length));
  }

  beginAttempt(segment: number): void {
    this.#closeContainers(0);
    this.#stack.length = 0;
    const block = this.#addBlock(segment, null, "attempt");
    this.#stack.push({ place: this.#places.attempt, block, latest: segment });
  }

  /** Takes in what the engine does at a place of the pattern. */
  place(segment: number, entry: PatternSourceEntry): void {
    const path = this.#segments.pathId[segment]!;
    const call = this.#places.getCall(path, this.#segments.sourceOffset[segment]!);
    if (this.#segments.outcome[segment] === BACKTRACK) this.#backtrack(segment, entry, call);
    else if (entry.boundary) this.#leave(segment, entry.node, call);
    else this.#enter(segment, entry.node, call);
  }

  finish(): TraceBlocks {
    this.#closeContainers(0);
    return this.#blocks;
  }

  #enter(segment: number, node: PatternNode, call: CallFrame | null): void {
    const place = this.#places.getPlace(node, call);
    const isLeaf = node.kind === "item";
    this.#openContainers(isLeaf ? place.outer! : place, segment);
    if (isLeaf) this.#addBlock(segment, node, "item");
    this.#latest = segment;
  }

  #leave(segment: number, node: PatternNode, call: CallFrame | null): void {
    const depth = this.#findContainer(node, call);
    if (depth > 0) {
      this.#closeContainers(depth);
      this.#latest = segment;
    }
    if (call?.target.offset === node.source.offset) {
      this.#places.endCall(this.#segments.pathId[segment]!, call);
    }
  }

  #backtrack(segment: number, entry: PatternSourceEntry, call: CallFrame | null): void {
    const next = this.#segments.snapshotEvent[segment]!;
    if (this.#isOutside(next, entry.node)) {
      this.#endLoops(segment, entry.node, call);
      if (entry.node.kind === "assertion") return;
    }
    // Behind an alternative only the group's later turns can be undone.
    const isTurn = entry.boundary && entry.node.kind === "sequence";
    const node = isTurn ? entry.node.parent! : entry.node;
    // An alternative has failed, but not yet what holds it: the engine goes on with the next one.
    const staysInside = node.kind !== "item" && !this.#isOutside(next, node);
    const place = this.#places.getPlace(node, call);
    const container = staysInside ? place : place.outer!;
    const start = this.#findLeftAssertion(container) ?? this.#segments.inputStart[segment]!;
    const hasGivenBack = start > this.#segments.inputEnd[segment]!;
    if (!hasGivenBack) return;
    this.#openContainers(container, segment);
    const block = this.#addBlock(segment, node, "backtrack");
    this.#blocks.inputStart[block] = start;
    this.#latest = segment;
  }

  /**
   * Where the text goes on outside the lookaround that the engine leaves for a place; null when it leaves
   * none. What a lookaround has read was never taken, so nobody gives it back.
   */
  #findLeftAssertion(place: ContainerPlace): number | null {
    let shared = place;
    while (this.#stack[shared.depth]?.place !== shared) shared = shared.outer!;
    const left = this.#stack
      .slice(shared.depth + 1)
      .find(({ block }) => this.#blocks.kind[block] === blockKinds.assertion);
    return left ? this.#blocks.inputStart[left.block]! : null;
  }

  /** A loop whose next turn failed ends with what it had, and so does all that it stands in. */
  #endLoops(segment: number, node: PatternNode, call: CallFrame | null): void {
    const next = this.#segments.snapshotEvent[segment]!;
    for (let left: PatternNode | null = node; left; left = left.parent) {
      if (!this.#isOutside(next, left)) return;
      const depth = this.#findContainer(left, call);
      if (depth > 0) this.#stack[depth]!.latest = segment;
      if (left.kind === "assertion") return;
    }
  }

  #addBlock(segment: number, node: PatternNode | null, kind: TraceBlockKind): number {
    const blocks = this.#blocks;
    const segments = this.#segments;
    if (blocks.length === blocks.start.length) growColumns(blocks, BLOCK_COLUMNS);
    const index = blocks.length++;
    const parent = this.#stack.at(-1)?.block ?? -1;
    for (const name of SEGMENT_COLUMNS) blocks[name][index] = segments[name][segment]!;
    if (node) {
      blocks.sourceOffset[index] = node.source.offset;
      blocks.sourceLength[index] = node.source.length;
    }
    blocks.parent[index] = parent;
    blocks.depth[index] = this.#stack.length;
    blocks.kind[index] = blockKinds[kind];
    const isInside = parent !== -1 && blocks.inAssertion[parent] === 1;
    blocks.inAssertion[index] = isInside || node?.isAssertion ? 1 : 0;
    const outerStart = parent === -1 ? -1 : blocks.assertionStart[parent]!;
    const ownStart = kind === "assertion" ? segments.inputStart[segment]! : -1;
    blocks.assertionStart[index] = outerStart === -1 ? ownStart : outerStart;
    return index;
  }

  /** Lets a container end with a segment. */
  #endBlock(block: number, segment: number): void {
    const blocks = this.#blocks;
    const segments = this.#segments;
    const outcome = segments.outcome[segment]!;
    blocks.end[block] = segments.end[segment]!;
    blocks.snapshotEvent[block] = segments.snapshotEvent[segment]!;
    blocks.inputEnd[block] =
      outcome === FAILED ? segments.inputStart[segment]! : segments.inputEnd[segment]!;
    const hasMoved = blocks.inputEnd[block]! > blocks.inputStart[block]!;
    const isFinal = outcome !== BACKTRACK && outcome !== CONTINUED;
    blocks.outcome[block] = isFinal ? outcome : hasMoved ? ACCEPTED : CONTINUED;
  }

  /** Closes the containers deeper than `depth`. The attempt knows its end already. */
  #closeContainers(depth: number): void {
    while (this.#stack.length > depth + 1) {
      const container = this.#stack.pop()!;
      this.#endBlock(container.block, Math.max(container.latest, this.#latest));
    }
  }

  /** Opens the containers down to a place, and closes all others. */
  #openContainers(place: ContainerPlace, segment: number): void {
    const missing: ContainerPlace[] = [];
    let shared = place;
    while (this.#stack[shared.depth]?.place !== shared) {
      missing.push(shared);
      shared = shared.outer!;
    }
    this.#closeContainers(shared.depth);
    while (missing.length > 0) {
      const next = missing.pop()!;
      const block = this.#addBlock(segment, next.node, next.node!.kind);
      this.#stack.push({ place: next, block, latest: segment });
    }
  }

  /** How deep the node's container lies within the call; 0 when it is not open. */
  #findContainer(node: PatternNode, call: CallFrame | null): number {
    const end = call?.place.depth ?? 0;
    let depth = this.#stack.length - 1;
    while (depth > end && this.#stack[depth]!.place.node !== node) depth--;
    return depth > end ? depth : 0;
  }

  /** Whether the engine goes on outside the node, or is done. */
  #isOutside(event: number, { source }: PatternNode): boolean {
    const { kind, sourceOffset } = this.#events;
    if (kind[event] !== ITEM) return kind[event] === MATCH;
    const offset = sourceOffset[event]!;
    return offset < source.offset || offset >= source.offset + source.length;
  }
}
