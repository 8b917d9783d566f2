import { TRACE_OUTCOMES, type TraceOutcome } from "./trace-segments.ts";
import type { TraceView } from "./trace-view.ts";

/** "event" when the block was reached by stepping through the trace. */
export interface TraceSelection {
  index: number;
  kind: "inspect" | "event";
}

/** Where a pair of controls leads; null for nowhere. */
export interface NavigationTarget {
  previous: number | null;
  next: number | null;
}

/** The first place in an ascending list at which the test holds, else the list's length. */
export function findFirst(length: number, test: (place: number) => boolean): number {
  let start = 0;
  let end = length;
  while (start < end) {
    const middle = (start + end) >> 1;
    if (test(middle)) end = middle;
    else start = middle + 1;
  }
  return start;
}

/** The blocks of one depth. */
export function getRow({ rowBlocks, rowStarts }: TraceView, depth: number): Int32Array {
  return rowBlocks.subarray(rowStarts[depth] ?? rowBlocks.length, rowStarts[depth + 1]);
}

/** The place in a row of the first block that ends after an event. */
export function findFirstBlockEndingAfter(
  { blocks }: TraceView,
  row: Int32Array,
  event: number,
): number {
  return findFirst(row.length, (place) => blocks.end[row[place]!]! > event);
}

/** The innermost block at an event. */
export function findDeepestBlockAt(view: TraceView, event: number): number | null {
  const { start, parent } = view.blocks;
  let deepest: number | null = null;
  for (let depth = 0; ; depth++) {
    const row = getRow(view, depth);
    const block = row[findFirstBlockEndingAfter(view, row, event)];
    if (block === undefined || start[block]! > event) return deepest;
    if (deepest !== null && parent[block] !== deepest) return deepest;
    deepest = block;
  }
}

export function getRootBlock(view: TraceView, block: number): number {
  const roots = getRow(view, 0);
  return roots[findFirst(roots.length, (place) => roots[place]! > block) - 1]!;
}

/** The first child stands right behind its parent. */
function hasChildren({ blocks }: TraceView, block: number): boolean {
  return block + 1 < blocks.length && blocks.parent[block + 1] === block;
}

export function getFirstLeaf(view: TraceView, block: number): number {
  let leaf = block;
  while (hasChildren(view, leaf)) leaf++;
  return leaf;
}

function getParent({ blocks }: TraceView, block: number): number | null {
  return blocks.parent[block] === -1 ? null : blocks.parent[block]!;
}

/** The block beside it in its row. */
function getNeighbour(view: TraceView, block: number, step: -1 | 1): number | null {
  const row = getRow(view, view.blocks.depth[block]!);
  const place = findFirst(row.length, (at) => row[at]! >= block);
  return row[place + step] ?? null;
}

function getSibling(view: TraceView, block: number, step: -1 | 1): number | null {
  const neighbour = getNeighbour(view, block, step);
  const isSibling = neighbour !== null && getParent(view, neighbour) === getParent(view, block);
  return isSibling ? neighbour : null;
}

/** Of the row beneath, the last block that was made before the next one in the block's own row. */
function getLastChild(view: TraceView, block: number): number {
  const next = getNeighbour(view, block, 1) ?? view.blocks.length;
  const row = getRow(view, view.blocks.depth[block]! + 1);
  return row[findFirst(row.length, (place) => row[place]! > next) - 1]!;
}

/** The operations of a container come first, then the container itself as their result. */
export function getNextBlockInTrace(view: TraceView, block: number): number | null {
  const next = getSibling(view, block, 1);
  return next === null ? getParent(view, block) : getFirstLeaf(view, next);
}

export function getPreviousBlockInTrace(view: TraceView, block: number): number | null {
  if (hasChildren(view, block)) return getLastChild(view, block);
  for (let at: number | null = block; at !== null; at = getParent(view, at)) {
    const previous = getSibling(view, at, -1);
    if (previous !== null) return previous;
  }
  return null;
}

/** The block beside it in its row, within the same attempt. */
function getSameDepthNeighbour(view: TraceView, block: number, step: -1 | 1): number | null {
  const neighbour = getNeighbour(view, block, step);
  const isSameAttempt =
    neighbour !== null && getRootBlock(view, neighbour) === getRootBlock(view, block);
  return isSameAttempt ? neighbour : null;
}

/** Goes on to the next operation or attempt. */
function skipContainerBlocks(view: TraceView, block: number | null, step: -1 | 1): number | null {
  const getNext = step === 1 ? getNextBlockInTrace : getPreviousBlockInTrace;
  let at = block;
  while (at !== null && getParent(view, at) !== null && hasChildren(view, at)) {
    at = getNext(view, at);
  }
  return at;
}

/** The attempts nearest to a block, which may itself be one. */
function findAttemptsWithOutcome(
  view: TraceView,
  reference: number,
  outcome: TraceOutcome,
): NavigationTarget {
  const code = TRACE_OUTCOMES.indexOf(outcome);
  const roots = getRow(view, 0);
  const isWanted = (place: number) => view.blocks.outcome[roots[place]!] === code;
  let previous = findFirst(roots.length, (place) => roots[place]! >= reference) - 1;
  while (previous >= 0 && !isWanted(previous)) previous--;
  let next = findFirst(roots.length, (place) => roots[place]! > reference);
  while (next < roots.length && !isWanted(next)) next++;
  return { previous: roots[previous] ?? null, next: roots[next] ?? null };
}

export type TraceNavigationTargets = ReturnType<typeof getTraceNavigationTargets>;

/** Where the debugger's controls lead from the selection, or from the first block in sight. */
export function getTraceNavigationTargets(
  view: TraceView,
  selection: TraceSelection | null,
  firstVisible: number,
) {
  const current = selection?.index ?? getFirstLeaf(view, firstVisible);
  // Without a selection "next" may lead to the attempt that is in sight.
  const reference = getRootBlock(view, current) - (selection ? 0 : 1);
  const entersBlock =
    !selection || (selection.kind === "inspect" && hasChildren(view, selection.index));
  const event: NavigationTarget = {
    previous: getPreviousBlockInTrace(view, current),
    next: entersBlock ? getFirstLeaf(view, current) : getNextBlockInTrace(view, current),
  };
  const sameDepth: NavigationTarget = {
    previous: selection && getSameDepthNeighbour(view, current, -1),
    next: selection ? getSameDepthNeighbour(view, current, 1) : current,
  };
  return {
    parent: selection && getParent(view, current),
    child: selection && hasChildren(view, current) ? current + 1 : null,
    sameDepth,
    event,
    operation: {
      previous: skipContainerBlocks(view, event.previous, -1),
      next: skipContainerBlocks(view, event.next, 1),
    },
    match: findAttemptsWithOutcome(view, reference, "matched"),
    failure: findAttemptsWithOutcome(view, reference, "failed"),
  };
}
