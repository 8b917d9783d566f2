import type { RedosAnalysisResult, RedosFinding } from "@sievelab/schemas";

type Severity = RedosFinding["severity"];

/** The worse, the higher. */
const severityRanks: Record<Severity, number> = { high: 4, medium: 3, low: 2, unknown: 1 };

/** What the icons tell of a result. */
export type RedosLevel = Severity | "none";

/** A stretch of the pattern to underline. */
export interface RedosHighlight {
  position: { start: number; end: number };
  severity: Severity;
}

/** Joins the stretches of all findings: each stands once, with its worst severity, and hides equal ones inside it. */
export function getRedosHighlights(findings: readonly RedosFinding[]): RedosHighlight[] {
  const highlights = new Map<string, RedosHighlight>();
  for (const { highlights: positions, severity } of findings) {
    for (const position of positions) {
      const key = `${position.start}-${position.end}`;
      const known = highlights.get(key);
      if (!known || severityRanks[severity] > severityRanks[known.severity]) {
        highlights.set(key, { position, severity });
      }
    }
  }
  const shown: RedosHighlight[] = [];
  const sorted = [...highlights.values()].sort(
    (a, b) => a.position.start - b.position.start || b.position.end - a.position.end,
  );
  for (const highlight of sorted) {
    const isInside = shown.some(
      ({ position, severity }) =>
        severity === highlight.severity && position.end >= highlight.position.end,
    );
    if (!isInside) shown.push(highlight);
  }
  return shown;
}

/** The worst severity, and whether a finding of that severity is sure; null when there is none. */
export function summarizeRedosFindings(
  findings: readonly RedosFinding[],
): Pick<RedosFinding, "severity" | "confidence"> | null {
  const [worst] = [...findings].sort(
    (a, b) => severityRanks[b.severity] - severityRanks[a.severity],
  );
  if (!worst) return null;
  const { severity } = worst;
  const isSure = findings.some(
    (finding) => finding.severity === severity && finding.confidence === "high",
  );
  return { severity, confidence: isSure ? "high" : "low" };
}

export function getRedosLevel({ findings, warnings }: RedosAnalysisResult): RedosLevel {
  const summary = summarizeRedosFindings(findings);
  return summary?.severity ?? (warnings.length > 0 ? "unknown" : "none");
}
