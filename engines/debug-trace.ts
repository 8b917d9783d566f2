/** Events that a trace holds at most, unless a run asks for fewer. */
export const DEFAULT_DEBUG_EVENT_LIMIT = 10_000;

/** What the matcher did: single steps in their order, and the tree of paths that it tried. */
export interface DebugTrace {
  events: DebugTraceEvent[];
  /** A path's `id` is its index here. */
  paths: DebugTracePath[];
  /** Indexed by group number; empty for a pattern without named groups. */
  groupNames: (string | null)[];
  /** Which limit ended the trace early. */
  limitReached: "events" | "captures" | null;
}

export type DebugTraceEventKind =
  "attempt" | "enter" | "item" | "return" | "resume" | "finish" | "match";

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
  outcome: "open" | "failed" | "returned" | "discarded" | "matched" | "halted";
}
