import type {
  ConversionChange,
  ConversionIssue,
  ConversionMode,
  ConversionResult,
  ConversionStatus,
} from "@sievelab/regex-converter";
import type { RegexFlavor, Span } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import { type ExplanationContent, getParserErrorMessage } from "../../../explanation/index.ts";

/** What the user should know of a conversion. */
export interface ConverterFinding {
  message: ExplanationContent;
  position?: Span;
  /** Where the position lies, if not in the pattern that was converted. */
  place?: TextKey;
}

/** A conversion as the comparison tells of it, that of the replacement included. */
export interface ConverterConversion extends ConversionResult {
  status: ConversionStatus;
  errors: ConverterFinding[];
  warnings: ConverterFinding[];
  changes: ConversionChange[];
  /** Closer matching may keep more of what the pattern means. */
  suggestExact: boolean;
}

/** Warnings of what closer matching can spell out. */
const exactModeWarnings = new Set<ConversionIssue["code"]>([
  "unicode-shorthand-semantics",
  "whitespace-shorthand-semantics",
  "word-boundary-semantics",
  "dot-newline-semantics",
  "anchor-final-newline-semantics",
  "anchor-newline-semantics",
]);

export function summarizeConversion(
  result: ConversionResult,
  mode: ConversionMode,
): ConverterConversion {
  const { pattern, replacement } = result;
  const { flavor } = pattern.target;
  const { issues = [], changes = [], status } = replacement ?? {};
  return {
    ...result,
    status: combineStatuses(pattern.status, status),
    errors: [
      ...pattern.issues.map((issue) => toFinding(issue, flavor)),
      ...issues.map((issue) => ({ place: IN_REPLACEMENT, ...toFinding(issue, flavor) })),
    ],
    warnings: pattern.warnings.map((warning) => toFinding(warning, flavor)),
    changes: [...pattern.changes, ...changes],
    suggestExact:
      mode === "loose" && pattern.warnings.some(({ code }) => exactModeWarnings.has(code)),
  };
}

export const IN_REPLACEMENT: TextKey = "In the replacement";

function toFinding(
  { code, message, position, parserError }: ConversionIssue,
  target: RegexFlavor,
): ConverterFinding {
  return {
    message: parserError === undefined ? message : getParserErrorMessage(parserError, target),
    position,
    ...(code === "target-pattern-invalid" && { place: "In the converted pattern" }),
  };
}

/** The worse of both; a pattern that is kept has changed with its replacement. */
function combineStatuses(
  pattern: ConversionStatus,
  replacement: ConversionStatus = "compatible",
): ConversionStatus {
  const order: ConversionStatus[] = ["incompatible", "best-effort", "converted", "compatible"];
  return order.find((status) => status === pattern || status === replacement)!;
}
