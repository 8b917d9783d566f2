/*
 * Turns a request into the result that is shown: it skips patterns that can't be analyzed or
 * needn't be, hands the others to findBacktracking and filters the findings by severity. Whatever
 * makes the answer less than certain becomes a warning, and a single warning turns "analyzed" into
 * "incomplete".
 */
import { parseRegex } from "@sievelab/regex-parser";
import type { RedosAnalysisRequest, RedosAnalysisResult } from "@sievelab/schemas";
import { findBacktracking } from "./find-backtracking.ts";

/**
 * From least to most severe, because positions are compared: for "medium" the least is 1, and
 * "low" at 0 drops out.
 */
const SEVERITIES = ["low", "medium", "high"] as const;

/** Looks for text that could keep the pattern's engine busy; what is less severe than asked for is left out. */
export function analyzePattern({
  pattern,
  parserOptions,
  redosOptions,
}: RedosAnalysisRequest): RedosAnalysisResult {
  const { flavor, flags } = parserOptions;
  // Decided before parsing, so a faulty pattern in these flavors is skipped for its engine, too.
  const isLinear =
    ["golang", "rust"].includes(flavor) || (flavor === "dotnet" && flags.includes("N"));
  if (isLinear) return skip("non-backtracking-engine");
  const parsed = parseRegex(pattern, parserOptions);
  if (parsed.patternError) return skip("pattern-error");
  const { findings, isExact, isExhausted } = findBacktracking(parsed);
  const least = SEVERITIES.indexOf(redosOptions.minimumSeverity);
  const shown = findings.filter(({ severity }) => SEVERITIES.indexOf(severity) >= least);
  const warnings: RedosAnalysisResult["warnings"] = [];
  if (isExhausted) warnings.push({ reason: "budget-exhausted" });
  if (!isExact) warnings.push({ reason: "unsupported-model" });
  // Without a word the pattern would count as safe.
  if (findings.length > 0 && shown.length === 0) warnings.push({ reason: "minimum-severity" });
  return {
    status: warnings.length > 0 ? "incomplete" : "analyzed",
    reason: null,
    findings: shown.map(({ kind, complexity, severity, highlights }) => {
      // One guess anywhere lowers the confidence of all findings.
      return { kind, complexity, severity, highlights, confidence: isExact ? "high" : "low" };
    }),
    warnings,
  };
}

function skip(reason: RedosAnalysisResult["reason"]): RedosAnalysisResult {
  return { status: "skipped", reason, findings: [], warnings: [] };
}
