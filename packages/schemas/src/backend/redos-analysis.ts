import type { RegexData } from "../regex.ts";

export type RedosSeverity = "low" | "medium" | "high";

/** Asks where a crafted text could keep an engine busy. */
export interface RedosAnalysisRequest {
  pattern: string;
  parserOptions: Pick<RegexData, "flavor" | "flags" | "delimiter">;
  redosOptions: { minimumSeverity: RedosSeverity };
}

export interface RedosAnalysisResult {
  /** "incomplete" was analysed too, but has warnings. */
  status: "analyzed" | "incomplete" | "skipped";
  /** Why it was skipped. */
  reason: "non-backtracking-engine" | "pattern-error" | null;
  findings: RedosFinding[];
  warnings: { reason: "budget-exhausted" | "unsupported-model" | "minimum-severity" }[];
}

export interface RedosFinding {
  kind: RedosFindingKind;
  confidence: "high" | "low";
  complexity: "exponential" | "polynomial" | "unknown";
  severity: RedosSeverity | "unknown";
  /** In UTF-16 code units of the pattern; the end is not included. */
  highlights: { start: number; end: number }[];
}

export type RedosFindingKind =
  | "repetition-ambiguity"
  | "ambiguous-repeated-alternation"
  | "adjacent-repetition-overlap"
  | "bounded-suffix-retry"
  | "end-search-retry"
  | "nested-search-retry"
  | "composite-search-retry"
  | "backreference-replay-ambiguity";
