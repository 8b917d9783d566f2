import type { RegexFlavor } from "@sievelab/regex-parser";
import type { DebugTrace } from "./debug-trace.ts";
import type { PackedMatchResult } from "./packed-match-result.ts";

/** A pattern and the text it runs over. */
export interface MatchPayload {
  regex: string;
  /** Flag letters; without g only the first match is wanted. */
  flags: string;
  testString: string;
  /** Read by the flavours whose pattern text depends on it. */
  delimiter: string;
}

export interface MatchWorkerOptions {
  flavor: RegexFlavor;
  isDebugging: boolean;
  calculateSteps: boolean;
  debugEventLimit?: number;
  debugRecordCaptures?: boolean;
}

export interface MatchWorkerResult {
  packedMatchResult: PackedMatchResult;
  /** Milliseconds, measured in the worker. */
  time: number;
  debugTrace: DebugTrace | null;
  /** Null when steps were not asked for, or the engine counts none. */
  steps: number | null;
}

export interface SubstPayload extends MatchPayload {
  /** The replacement text as the user wrote it. */
  substString: string;
  /** One for each match, in their order; only for flavours whose engine cannot replace. */
  precomputedReplacements?: PrecomputedReplacement[];
}

/** The text that takes the place of one match; `start` and `end` in UTF-16 code units. */
export interface PrecomputedReplacement {
  start: number;
  end: number;
  replacement: string;
}

export interface SubstWorkerOptions {
  flavor: RegexFlavor;
  /** Return only the expanded replacements, joined, instead of the whole text. */
  extractionMode?: boolean;
}

export interface SubstWorkerResult {
  result: string;
  replacements: number;
  /** Milliseconds, measured in the worker. */
  time: number;
}
