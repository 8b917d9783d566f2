import type { RegexFlavor } from "@sievelab/regex-parser";
import type { DebugTrace } from "./debug-trace.ts";
import type { PackedMatchResult } from "./packed-match-result.ts";

/**
 * An engine that is loaded. It throws an `EngineError` to answer with a code or in its own words; for any
 * other error `describeEngineError` has the answer.
 */
export interface Engine {
  /** Finds all matches, or without the flag g the first one. */
  match(payload: MatchPayload, options: MatchWorkerOptions): MatchFindings;
  /** Replaces matches by the flavour's own rules, or returns the replacements alone. */
  substitute(payload: SubstPayload, options: SubstWorkerOptions): Substitution;
}

/** What a match run finds; only PCRE2 traces. Without a time of its own the whole run counts. */
export type MatchFindings = Pick<MatchWorkerResult, "packedMatchResult"> &
  Partial<Pick<MatchWorkerResult, "debugTrace" | "steps" | "time">>;

export type Substitution = Omit<SubstWorkerResult, "time">;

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
