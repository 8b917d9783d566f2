import type { TraceSegments } from "./trace-segments.ts";

/** How much of the work fell on a stretch of the pattern, from 0 to 1; null for none. */
export interface ActivityRange {
  start: number;
  end: number;
  heat: number | null;
}

/** Cuts the pattern wherever an operation begins or ends. */
export function computePatternActivity(
  segments: TraceSegments,
  patternLength: number,
): ActivityRange[] {
  /** Of the events at each place of the pattern: first what is added and taken away there, then the sum. */
  const coverage = new Int32Array(patternLength + 1);
  const boundaries = new Set([0, patternLength]);
  for (let segment = 0; segment < segments.length; segment++) {
    const length = segments.sourceLength[segment]!;
    if (length === -1) continue;
    const start = segments.sourceOffset[segment]!;
    const weight = segments.end[segment]! - segments.start[segment]!;
    coverage[start]! += weight;
    coverage[start + length]! -= weight;
    boundaries.add(start).add(start + length);
  }
  for (let at = 1; at <= patternLength; at++) coverage[at]! += coverage[at - 1]!;
  const most = coverage.reduce((a, b) => Math.max(a, b), 0);
  const sorted = [...boundaries].sort((a, b) => a - b);
  return sorted.slice(1).map((end, index) => {
    const start = sorted[index]!;
    const heat = coverage[start] ? Math.log1p(coverage[start]) / Math.log1p(most) : null;
    return { start, end, heat };
  });
}
