/** Events that a trace holds at most, unless a run asks for fewer. */
export const DEFAULT_DEBUG_EVENT_LIMIT = 10_000;

/**
 * What the matcher did: single steps in their order, and the tree of paths that it tried.
 *
 * Both are tables of columns, since a million records would keep the page busy for seconds when they
 * come from the worker; the columns' buffers are handed over. `getTraceEvent` and `getTracePath` give
 * one row as a record. -1 stands for null.
 */
export interface DebugTrace {
  events: DebugTraceEvents;
  paths: DebugTracePaths;
  /** Lists of captures, each behind its length; events with the same captures share a list. */
  captureLists: Int32Array<ArrayBuffer>;
  marks: string[];
  /** Indexed by group number; empty for a pattern without named groups. */
  groupNames: (string | null)[];
  /** Which limit ended the trace early. */
  limitReached: "events" | "captures" | null;
}

/** The order is the numbering in `pcre2/source/trace.h`. */
export const DEBUG_TRACE_EVENT_KINDS = [
  "attempt",
  "enter",
  "item",
  "return",
  "resume",
  "finish",
  "match",
] as const;
export type DebugTraceEventKind = (typeof DEBUG_TRACE_EVENT_KINDS)[number];

export const DEBUG_TRACE_OUTCOMES = [
  "open",
  "failed",
  "returned",
  "discarded",
  "matched",
  "halted",
] as const;
export type DebugTraceOutcome = (typeof DEBUG_TRACE_OUTCOMES)[number];

/** The number that stands for each name of a list in a column. */
export function getCodes<Name extends string>(names: readonly Name[]): Record<Name, number> {
  return Object.fromEntries(names.map((name, code) => [name, code])) as Record<Name, number>;
}

type Words = Int32Array<ArrayBuffer>;
type Bytes = Uint8Array<ArrayBuffer>;

/** The columns of `DebugTraceEvent`; a source is null when its length is -1. */
export interface DebugTraceEvents {
  length: number;
  /** Index into `DEBUG_TRACE_EVENT_KINDS`. */
  kind: Bytes;
  backtracked: Bytes;
  pathId: Words;
  sourceOffset: Words;
  sourceLength: Words;
  inputPosition: Words;
  matchStart: Words;
  /** Where the list stands in `captureLists`. */
  captures: Words;
  /** Index into `marks`. */
  mark: Words;
  result: Words;
}

/** The columns of `DebugTracePath`; an origin is null when its length is -1. */
export interface DebugTracePaths {
  length: number;
  parentId: Words;
  attempt: Words;
  originOffset: Words;
  originLength: Words;
  endEvent: Words;
  /** Index into `DEBUG_TRACE_OUTCOMES`. */
  outcome: Bytes;
}

/** A stretch of the pattern in UTF-16 code units. */
export interface PatternSpan {
  offset: number;
  length: number;
}

/** One step; all positions are UTF-16 code units of the test string. */
export interface DebugTraceEvent {
  kind: DebugTraceEventKind;
  pathId: number;
  /** The item of the pattern that was tried; null for all kinds but "item". */
  source: PatternSpan | null;
  inputPosition: number | null;
  matchStart: number;
  /** Start and end of each capture, one after the other; null when they are not recorded. */
  captures: number[] | null;
  mark: string | null;
  /** 1 for a match, 0 for none, else the engine's code of a backtracking verb or an error. */
  result: number;
  /** The item was reached by going back. */
  backtracked: boolean;
}

/** One attempt at a start position, or one frame entered within it. */
export interface DebugTracePath {
  id: number;
  parentId: number | null;
  /** Counted from 1. */
  attempt: number;
  /** The item at which the parent path branched off. */
  origin: PatternSpan | null;
  /** Index of the event that closed the path. */
  endEvent: number | null;
  outcome: DebugTraceOutcome;
}

const orNull = (value: number) => (value === -1 ? null : value);
const toSpan = (offset: number, length: number) => (length === -1 ? null : { offset, length });

export function getTraceEvent(trace: DebugTrace, index: number): DebugTraceEvent {
  const { events, captureLists, marks } = trace;
  const list = events.captures[index]!;
  const captures = captureLists.subarray(list + 1, list + 1 + captureLists[list]!);
  return {
    kind: DEBUG_TRACE_EVENT_KINDS[events.kind[index]!]!,
    pathId: events.pathId[index]!,
    source: toSpan(events.sourceOffset[index]!, events.sourceLength[index]!),
    inputPosition: orNull(events.inputPosition[index]!),
    matchStart: events.matchStart[index]!,
    captures: list === -1 ? null : [...captures],
    mark: marks[events.mark[index]!] ?? null,
    result: events.result[index]!,
    backtracked: events.backtracked[index] === 1,
  };
}

export function getTracePath({ paths }: DebugTrace, id: number): DebugTracePath {
  return {
    id,
    parentId: orNull(paths.parentId[id]!),
    attempt: paths.attempt[id]!,
    origin: toSpan(paths.originOffset[id]!, paths.originLength[id]!),
    endEvent: orNull(paths.endEvent[id]!),
    outcome: DEBUG_TRACE_OUTCOMES[paths.outcome[id]!]!,
  };
}

/** The buffers of all columns in some tables, to hand over with them. */
export function getColumnBuffers(...tables: object[]): ArrayBuffer[] {
  return tables
    .flatMap((table) => Object.values(table))
    .flatMap((column) =>
      ArrayBuffer.isView(column) && column.buffer instanceof ArrayBuffer ? [column.buffer] : [],
    );
}
