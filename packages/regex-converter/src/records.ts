import type {
  FeatureFlagsByFlavor,
  ParseResult,
  ParserErrorCode,
  RegexFlavor,
  Span,
  Token,
} from "@sievelab/regex-parser";
import type { DeferredMessage } from "@sievelab/translations";

/** A piece of a pattern inside a message, which the displays show as code. */
export interface CodeValue {
  type: "syntax";
  content: string;
  kind: "code";
  token?: Token;
}

/** A sentence that is translated when it is shown. */
export type ConversionMessage = DeferredMessage<CodeValue>;

/** "loose" keeps what the target spells alike, "exact" looks for an exact spelling first. */
export type ConversionMode = "loose" | "exact";

/** What is to be converted. */
export interface ConversionSource {
  regex: string;
  /** Letters that the source flavour lacks are dropped. */
  flags: string;
  sourceFlavor: RegexFlavor;
  sourceDelimiter?: string;
  featureFlags?: FeatureFlagsByFlavor;
  /** "loose" when absent. */
  mode?: ConversionMode;
  replacement?: string;
}

/** What it is converted for. */
export interface ConversionTarget {
  targetFlavor: RegexFlavor;
  /** The source's when absent, as far as the target flavour has it; null for a pattern that stands between none. */
  targetDelimiter?: string | null;
  /** A flag that it has in any case. */
  targetFlag?: string;
  /** Which of its flavour's flags it knows; all when absent. */
  knownFlags?: string;
  /** No text ends with a line break, so that every flavour's "$" finds the same end. */
  hasPlainEnds?: boolean;
  /**
   * For what reads patterns nearly as the flavour does, tells which tokens it reads alike; it gets no others. When
   * absent, these are the tools that a flavour is known by, and a pattern stays as it is in its own flavour.
   */
  isRead?: (token: Token) => boolean;
}

/**
 * How a conversion ended: the very same text will do ("compatible"), the text was changed and means the same
 * ("converted"), it means nearly the same ("best-effort"), or something could not be converted.
 */
export type ConversionStatus = "compatible" | "converted" | "best-effort" | "incompatible";

export interface PatternText {
  flavor: RegexFlavor;
  regex: string;
  flags: string;
  delimiter?: string;
}

/** Where a captured group went. */
export interface CaptureMapping {
  /** None for a group without a name. */
  name: string | undefined;
  number: number;
}

export interface PatternConversion {
  source: PatternText;
  target: PatternText;
  changes: ConversionChange[];
  /** What could not be converted. */
  issues: ConversionIssue[];
  /** What was kept, or nearly met, and can match differently. */
  warnings: ConversionIssue[];
  status: ConversionStatus;
  sourceParse: ParseResult;
  targetParse: ParseResult;
  /** By the opener of the source's group. */
  captures: ReadonlyMap<Token, CaptureMapping>;
}

export interface ReplacementConversion {
  status: ConversionStatus;
  source: string;
  target: string;
  targetTokens: readonly Token[];
  changes: ConversionChange[];
  issues: ConversionIssue[];
}

export interface ConversionResult {
  pattern: PatternConversion;
  /** Present when the source has a replacement, also an empty one. */
  replacement?: ReplacementConversion;
}

/** A text that was replaced by another one. Positions are absent for flags and delimiter. */
export interface ConversionChange {
  /** Absent for a change of the replacement. */
  kind?: "flags" | "delimiter" | "regex";
  source: string;
  target: string;
  reason: ConversionMessage;
  position?: Span;
  targetPosition?: Span;
  /** The tokens in both stretches. */
  tokens: { before: readonly Token[]; after: readonly Token[] };
  /** The parts of both stretches that belong to the changed construct itself, and not to what it holds. */
  owned: { before: readonly Span[]; after: readonly Span[] };
}

export type IssueCode =
  | "unsupported-source-flag"
  | "target-syntax-unsupported"
  | "semantic-mismatch"
  | "conversion-cycle"
  | "target-pattern-invalid"
  | "target-replacement-invalid"
  | "target-replacement-unsupported";

export type WarningCode =
  | "restricted-caseless-semantics"
  | "posix-disambiguation-semantics"
  | "case-folding-semantics"
  | "anchor-approximation"
  | "anchor-newline-semantics"
  | "anchor-final-newline-semantics"
  | "word-boundary-semantics"
  | "unicode-shorthand-semantics"
  | "dot-newline-semantics"
  | "whitespace-shorthand-semantics"
  | "duplicate-capture-semantics"
  | "capture-name-semantics"
  | "capture-numbering-semantics"
  | "unmatched-backreference-semantics"
  | "mark-reporting-semantics"
  | "tool-line-semantics"
  | "tool-syntax-unsupported"
  | "young-syntax";

/** What the user should know of a conversion. */
export interface ConversionIssue {
  code: IssueCode | WarningCode;
  message: ConversionMessage;
  /** In the source, but for "target-pattern-invalid"; absent for what concerns the whole pattern. */
  position?: Span;
  /** What the parser finds wrong with the target. */
  parserError?: ParserErrorCode;
}
