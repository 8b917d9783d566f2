import { DEBUG_TRACE_OUTCOMES, type DebugTrace, getCodes } from "../../../engines/index.ts";
import { type ActivityRange, computePatternActivity } from "./pattern-activity.ts";
import { buildPatternSourceMap } from "./pattern-source-map.ts";
import { buildTraceBlocks, type TraceBlocks } from "./trace-blocks.ts";
import { buildTraceSegments } from "./trace-segments.ts";

const { matched: MATCHED, failed: FAILED } = getCodes(DEBUG_TRACE_OUTCOMES);

/** A trace as a tree of blocks over time. */
export interface TraceView {
  eventCount: number;
  /** Nothing was cut off: every attempt ended in a match or without one. */
  isComplete: boolean;
  blocks: TraceBlocks;
  /**
   * The blocks of each depth, ascending, one depth after the other. The children of a block stand
   * side by side in the row beneath it.
   */
  rowBlocks: Int32Array<ArrayBuffer>;
  /** Where each row starts, then where the last one ends. */
  rowStarts: Int32Array<ArrayBuffer>;
  activity: ActivityRange[];
}

export function buildTraceView(
  trace: DebugTrace,
  pattern: string,
  flags: string,
  delimiter: string,
): TraceView {
  const sourceMap = buildPatternSourceMap(pattern, flags, delimiter);
  const segments = buildTraceSegments(trace);
  const blocks = buildTraceBlocks(trace, segments, sourceMap);
  return {
    eventCount: trace.events.length,
    isComplete: isTraceComplete(trace),
    blocks,
    ...buildRows(blocks),
    activity: computePatternActivity(segments, pattern.length),
  };
}

function buildRows({ depth, length }: TraceBlocks): Pick<TraceView, "rowBlocks" | "rowStarts"> {
  let rowCount = 0;
  for (let block = 0; block < length; block++) rowCount = Math.max(rowCount, depth[block]! + 1);
  const rowStarts = new Int32Array(rowCount + 1);
  for (let block = 0; block < length; block++) rowStarts[depth[block]! + 1]!++;
  for (let row = 0; row < rowCount; row++) rowStarts[row + 1]! += rowStarts[row]!;
  const next = rowStarts.slice();
  const rowBlocks = new Int32Array(length);
  for (let block = 0; block < length; block++) rowBlocks[next[depth[block]!]!++] = block;
  return { rowBlocks, rowStarts };
}

function isTraceComplete({ limitReached, paths }: DebugTrace): boolean {
  if (limitReached !== null) return false;
  for (let path = 0; path < paths.length; path++) {
    const hasEnded = paths.outcome[path] === MATCHED || paths.outcome[path] === FAILED;
    if (paths.parentId[path] === -1 && !hasEnded) return false;
  }
  return true;
}
