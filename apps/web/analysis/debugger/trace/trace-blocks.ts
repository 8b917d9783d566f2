import { DEBUG_TRACE_EVENT_KINDS, type DebugTrace, getCodes } from "../../../engines/index.ts";
import { type Columns, createColumns, growColumns } from "./columns.ts";
import { type CallFrame, type ContainerPlace, createPlaceFinder } from "./container-places.ts";
import type { PatternNode, PatternSourceMap } from "./pattern-source-map.ts";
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
  { events, paths }: DebugTrace,
  segments: TraceSegments,
  sourceMap: PatternSourceMap,
): TraceBlocks {
  const blocks = createColumns(BLOCK_COLUMNS, Math.max(1024, segments.length));
  const places = createPlaceFinder(paths, sourceMap);
  /** From the attempt inwards. */
  const stack: OpenContainer[] = [];
  /** The latest segment that counts for every open container. */
  let latest = 0;

  function addBlock(segment: number, node: PatternNode | null, kind: TraceBlockKind): number {
    if (blocks.length === blocks.start.length) growColumns(blocks, BLOCK_COLUMNS);
    const index = blocks.length++;
    const parent = stack.at(-1)?.block ?? -1;
    for (const name of SEGMENT_COLUMNS) blocks[name][index] = segments[name][segment]!;
    if (node) {
      blocks.sourceOffset[index] = node.source.offset;
      blocks.sourceLength[index] = node.source.length;
    }
    blocks.parent[index] = parent;
    blocks.depth[index] = stack.length;
    blocks.kind[index] = blockKinds[kind];
    const isInside = parent !== -1 && blocks.inAssertion[parent] === 1;
    blocks.inAssertion[index] = isInside || node?.isAssertion ? 1 : 0;
    const outerStart = parent === -1 ? -1 : blocks.assertionStart[parent]!;
    const ownStart = kind === "assertion" ? segments.inputStart[segment]! : -1;
    blocks.assertionStart[index] = outerStart === -1 ? ownStart : outerStart;
    return index;
  }

  /** Lets a container end with a segment. */
  function endBlock(block: number, segment: number): void {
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
  function closeContainers(depth: number): void {
    while (stack.length > depth + 1) {
      const container = stack.pop()!;
      endBlock(container.block, Math.max(container.latest, latest));
    }
  }

  /** Opens the containers down to a place, and closes all others. */
  function openContainers(place: ContainerPlace, segment: number): void {
    const missing: ContainerPlace[] = [];
    let shared = place;
    while (stack[shared.depth]?.place !== shared) {
      missing.push(shared);
      shared = shared.outer!;
    }
    closeContainers(shared.depth);
    while (missing.length > 0) {
      const next = missing.pop()!;
      const block = addBlock(segment, next.node, next.node!.kind);
      stack.push({ place: next, block, latest: segment });
    }
  }

  /** How deep the node's container lies within the call; 0 when it is not open. */
  function findContainer(node: PatternNode, call: CallFrame | null): number {
    const end = call?.place.depth ?? 0;
    let depth = stack.length - 1;
    while (depth > end && stack[depth]!.place.node !== node) depth--;
    return depth > end ? depth : 0;
  }

  /** Whether the engine goes on outside the node, or is done. */
  function isOutside(event: number, { source }: PatternNode): boolean {
    if (events.kind[event] !== ITEM) return events.kind[event] === MATCH;
    const offset = events.sourceOffset[event]!;
    return offset < source.offset || offset >= source.offset + source.length;
  }

  for (let segment = 0, event = 0; segment < segments.length; segment++) {
    // The end of the pattern is no segment, but ends a call.
    for (; event < segments.start[segment]!; event++) {
      if (events.sourceLength[event] !== 0) continue;
      places.getCall(events.pathId[event]!, events.sourceOffset[event]!);
    }
    if (events.kind[event] === ATTEMPT) {
      closeContainers(0);
      stack.length = 0;
      const block = addBlock(segment, null, "attempt");
      stack.push({ place: places.attempt, block, latest: segment });
      continue;
    }
    const offset = segments.sourceOffset[segment]!;
    const entry = segments.sourceLength[segment] === -1 ? undefined : sourceMap[offset];
    if (!entry) continue;
    const path = segments.pathId[segment]!;
    const call = places.getCall(path, offset);
    const isBacktrack = segments.outcome[segment] === BACKTRACK;
    let { node } = entry;
    let staysInside = false;

    if (isBacktrack) {
      const next = segments.snapshotEvent[segment]!;
      if (isOutside(next, node)) {
        // A loop whose next turn failed ends with what it had, and so does all that it stands in.
        for (
          let left: PatternNode | null = node;
          left && isOutside(next, left);
          left = left.parent
        ) {
          const depth = findContainer(left, call);
          if (depth > 0) stack[depth]!.latest = segment;
          if (left.kind === "assertion") break;
        }
        if (node.kind === "assertion") continue;
      }
      // Behind an alternative only the group's later turns can be undone.
      if (entry.boundary && node.kind === "sequence") node = node.parent!;
      // An alternative has failed, but not yet what holds it: the engine goes on with the next one.
      staysInside = node.kind !== "item" && !isOutside(next, node);
      const hasGivenBack = segments.inputStart[segment]! > segments.inputEnd[segment]!;
      if (!hasGivenBack) continue;
    } else if (entry.boundary) {
      const depth = findContainer(node, call);
      if (depth > 0) {
        closeContainers(depth);
        latest = segment;
      }
      if (call?.target.offset === node.source.offset) places.endCall(path, call);
      continue;
    }

    const place = places.getPlace(node, call);
    const isLeaf = isBacktrack || node.kind === "item";
    openContainers(isLeaf && !staysInside ? place.outer! : place, segment);
    if (isLeaf) addBlock(segment, node, isBacktrack ? "backtrack" : "item");
    latest = segment;
  }
  closeContainers(0);
  return blocks;
}
