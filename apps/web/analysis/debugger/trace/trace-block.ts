import type { PatternSpan } from "../../../engines/index.ts";
import { TRACE_BLOCK_KINDS, type TraceBlockKind } from "./trace-blocks.ts";
import { TRACE_OUTCOMES, type TraceOutcome } from "./trace-segments.ts";
import type { TraceView } from "./trace-view.ts";

/** A stretch of the events: an attempt, a group of operations, or a single one. */
export interface TraceBlock {
  pathId: number;
  /** Null for an attempt. */
  source: PatternSpan | null;
  /** The events, the last one exclusive. */
  start: number;
  end: number;
  /** The event that knows the captures after the operation. */
  snapshotEvent: number;
  inputStart: number;
  inputEnd: number;
  outcome: TraceOutcome;
  kind: TraceBlockKind;
  inAssertion: boolean;
  /** Where in the text the lookaround around it began. */
  assertionStart: number | null;
  parent: number | null;
  depth: number;
}

const orNull = (value: number) => (value === -1 ? null : value);

/** One row of the view's table as a record. */
export function getTraceBlock({ blocks }: TraceView, index: number): TraceBlock {
  const length = blocks.sourceLength[index]!;
  return {
    pathId: blocks.pathId[index]!,
    source: length === -1 ? null : { offset: blocks.sourceOffset[index]!, length },
    start: blocks.start[index]!,
    end: blocks.end[index]!,
    snapshotEvent: blocks.snapshotEvent[index]!,
    inputStart: blocks.inputStart[index]!,
    inputEnd: blocks.inputEnd[index]!,
    outcome: TRACE_OUTCOMES[blocks.outcome[index]!]!,
    kind: TRACE_BLOCK_KINDS[blocks.kind[index]!]!,
    inAssertion: blocks.inAssertion[index] === 1,
    assertionStart: orNull(blocks.assertionStart[index]!),
    parent: orNull(blocks.parent[index]!),
    depth: blocks.depth[index]!,
  };
}

/** Where the engine stood after the operation, or where it failed. */
export function getOperationPosition({ kind, outcome, inputStart, inputEnd }: TraceBlock): number {
  return kind === "item" && outcome === "failed" ? inputStart : inputEnd;
}

/** The stretch of the text that a block read, or gave back. */
export function getConsumedRange({
  outcome,
  inputStart,
  inputEnd,
}: TraceBlock): [start: number, end: number] {
  return outcome === "backtrack" ? [inputEnd, inputStart] : [inputStart, inputEnd];
}
