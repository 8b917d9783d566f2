/*
 * Turns the flat list of engine events into segments, the rows of a table whose columns share one
 * index. A single pass opens a segment at an item or at a resume whose result is 0, and a later
 * event closes it: that event's position and kind give the input range and the outcome. An attempt
 * is written whole at once, from what is known of its path. What is open, where the engine stands
 * and the latest segment of each path carry over from event to event, so the events must be read
 * in order.
 */
import {
  DEBUG_TRACE_EVENT_KINDS,
  DEBUG_TRACE_OUTCOMES,
  type DebugTrace,
  getCodes,
} from "../../../engines/index.ts";
import { type Columns, createColumns } from "./columns.ts";

export const TRACE_OUTCOMES = [
  "accepted",
  "continued",
  "failed",
  "backtrack",
  "matched",
  "stopped",
] as const;
export type TraceOutcome = (typeof TRACE_OUTCOMES)[number];

/**
 * `start` and `end` count events, the end being exclusive; `inputStart` and `inputEnd` are places
 * in the text. A backtrack may end before it starts, as in 2→1.
 */
export const SEGMENT_COLUMNS = [
  "pathId",
  "sourceOffset",
  "sourceLength",
  "start",
  "snapshotEvent",
  "end",
  "inputStart",
  "inputEnd",
  "outcome",
] as const;

/** Stretches of events before they are placed in the tree; without a source the length is -1. */
export type TraceSegments = Columns<(typeof SEGMENT_COLUMNS)[number]>;

// Constants, since the loop below reads them a million times.
const {
  accepted: ACCEPTED,
  continued: CONTINUED,
  failed: FAILED,
  backtrack: BACKTRACK,
  matched: MATCHED,
  stopped: STOPPED,
} = getCodes(TRACE_OUTCOMES);
const {
  attempt: ATTEMPT,
  enter: ENTER,
  item: ITEM,
  return: RETURN,
  resume: RESUME,
  finish: FINISH,
  match: MATCH,
} = getCodes(DEBUG_TRACE_EVENT_KINDS);

export function buildTraceSegments({ events, paths }: DebugTrace): TraceSegments {
  // No event adds more than one segment, so there are at most as many rows as events.
  const segments = createColumns(SEGMENT_COLUMNS, events.length);
  const { inputStart, inputEnd, outcome, sourceOffset, sourceLength } = segments;
  /** The latest segment of each path. */
  const lastSegments = new Int32Array(paths.length).fill(-1);
  // The segment that waits for a later event to tell how it ended, or -1.
  let open = -1;
  /** Where in the text the engine stands. */
  let position = 0;

  // Starts a row that covers one event and has no source. The caller sets the outcome, and the
  // source where there is one.
  function add(event: number, from: number, to: number): number {
    const index = segments.length++;
    segments.pathId[index] = events.pathId[event]!;
    sourceLength[index] = -1;
    segments.start[index] = event;
    segments.snapshotEvent[index] = event;
    segments.end[index] = event + 1;
    inputStart[index] = from;
    inputEnd[index] = to;
    return index;
  }

  function addAttempt(event: number): void {
    const path = events.pathId[event]!;
    // Paths are coded by another list than segments, so the outcome is compared by name and coded
    // anew below.
    const pathOutcome = DEBUG_TRACE_OUTCOMES[paths.outcome[path]!];
    const endEvent = paths.endEvent[path] === -1 ? events.length - 1 : paths.endEvent[path]!;
    // The snapshot is taken before a finish, yet never before the attempt itself: with the attempt
    // at event 4 and its finish at 9 it is 8, and the exclusive end is 10.
    const snapshot = Math.max(event, events.kind[endEvent] === FINISH ? endEvent - 1 : endEvent);
    const start = events.matchStart[event]!;
    const index = add(event, start, start);
    segments.snapshotEvent[index] = snapshot;
    segments.end[index] = endEvent + 1;
    // The start of a match can move on the way, as `\K` does, so it is read at the snapshot. A
    // failed attempt keeps its empty range.
    if (pathOutcome === "matched") inputStart[index] = events.matchStart[snapshot]!;
    if (pathOutcome !== "failed" && events.inputPosition[snapshot] !== -1) {
      inputEnd[index] = events.inputPosition[snapshot]!;
    }
    outcome[index] =
      pathOutcome === "matched" ? MATCHED : pathOutcome === "failed" ? FAILED : STOPPED;
  }

  for (let event = 0; event < events.length; event++) {
    const kind = events.kind[event];
    const path = events.pathId[event]!;
    const inputPosition = events.inputPosition[event]!;

    // An enter does not close the open segment; the next event of another kind does. That event
    // lies outside the range but serves as the snapshot, since it shows the state the operation
    // led to.
    if (open !== -1 && kind !== ENTER) {
      segments.snapshotEvent[open] = event;
      segments.end[open] = event;
      inputEnd[open] = inputPosition === -1 ? inputStart[open]! : inputPosition;
      if (outcome[open] !== BACKTRACK) {
        const hasMoved = inputEnd[open]! > inputStart[open]!;
        outcome[open] = getSegmentOutcome(kind, events.result[event]!, hasMoved);
      }
      const hasFailed = outcome[open] === FAILED || outcome[open] === STOPPED;
      // What failed or stopped has moved nothing, so a backtrack that follows starts where the
      // operation began.
      position = hasFailed ? inputStart[open]! : inputEnd[open]!;
      open = -1;
    }
    if (kind === ATTEMPT) {
      position = events.matchStart[event]!;
      addAttempt(event);
      continue;
    }

    const isBacktrack = kind === RESUME && events.result[event] === 0;
    const last = lastSegments[path]!;
    if (kind === ITEM && events.sourceLength[event]! > 0) {
      // The same item again, with nothing in between, goes on with its segment.
      if (
        last !== -1 &&
        last === segments.length - 1 &&
        outcome[last] === ACCEPTED &&
        events.backtracked[event] === 0 &&
        events.sourceOffset[event] === sourceOffset[last] &&
        events.sourceLength[event] === sourceLength[last] &&
        events.sourceLength[event - 1]! > 0 &&
        events.mark[event - 1] === events.mark[event] &&
        events.captures[event - 1] === events.captures[event]
      ) {
        // The row keeps its input start and the next event moves its end: items that read 0→1 and
        // 1→2 become one row 0→2.
        open = last;
        continue;
      }
    } else if (!isBacktrack) continue;

    const to = inputPosition === -1 ? events.matchStart[event]! : inputPosition;
    // An item begins empty and is stretched when it closes. A backtrack runs from where the engine
    // stood to where it goes on.
    open = add(event, isBacktrack ? position : to, to);
    if (!isBacktrack) {
      sourceOffset[open] = events.sourceOffset[event]!;
      sourceLength[open] = events.sourceLength[event]!;
    } else if (last !== -1) {
      // A backtrack has no source of its own here: it borrows that of the path's latest segment,
      // or else the path's origin.
      sourceOffset[open] = sourceOffset[last]!;
      sourceLength[open] = sourceLength[last]!;
    } else {
      sourceOffset[open] = paths.originOffset[path]!;
      sourceLength[open] = paths.originLength[path]!;
    }
    // A new item counts as stopped until an event closes it, and stays so when the trace ends
    // first.
    outcome[open] = isBacktrack ? BACKTRACK : STOPPED;
    lastSegments[path] = open;
  }
  if (open !== -1) segments.end[open] = events.length;
  return segments;
}

/** How an operation ended, by the event that came after it. */
function getSegmentOutcome(kind: number | undefined, result: number, hasMoved: boolean): number {
  // Another item or a match means that the operation got through; whether it read text decides
  // between the two outcomes.
  if (kind === ITEM || kind === MATCH) return hasMoved ? ACCEPTED : CONTINUED;
  if (kind === RETURN && result === 1) return CONTINUED;
  if ((kind === RETURN || kind === FINISH) && result === 0) return FAILED;
  return STOPPED;
}
