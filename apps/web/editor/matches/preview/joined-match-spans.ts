import type { MatchSpans, PaintedGroup } from "../results/match-spans.ts";

/** Matches that hold from `from` on, up to the start of the next part. */
export interface MatchSpansPart {
  spans: MatchSpans;
  from: number;
  /** How far the positions of `spans` lie before those of the whole. */
  shift: number;
  /** The same for the numbers of the matches, which decide about their colours. */
  matchShift: number;
}

/** Puts the matches of several parts of a text together; no match may go on from one to the next. */
export function joinMatchSpans(parts: readonly MatchSpansPart[]): MatchSpans {
  return {
    forEachResolvedGroupSpan(from, to, visit) {
      const empty: [PaintedGroup, number][] = [];
      parts.forEach(({ spans, from: partStart, shift, matchShift }, index) => {
        const partEnd = parts[index + 1]?.from ?? Number.POSITIVE_INFINITY;
        spans.forEachResolvedGroupSpan(
          Math.max(from, partStart) - shift,
          Math.min(to, partEnd) - shift,
          ({ groupNum, match }, start, end) => {
            const group = { groupNum, match: match + matchShift };
            if (start === end) empty.push([group, start + shift]);
            else visit(group, start + shift, end + shift);
          },
        );
      });
      for (const [group, pos] of empty) visit(group, pos, pos);
    },
  };
}
