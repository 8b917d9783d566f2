import type { MatchGroup } from "../../../engines/index.ts";

/** What painting needs to know of a group. */
export type PaintedGroup = Pick<MatchGroup, "groupNum" | "match">;

export type MatchSpanVisitor = (group: PaintedGroup, start: number, end: number) => void;

/** Says what can be seen of the matches of a text. */
export interface MatchSpans {
  /**
   * Visits what can be seen of each group in [from, to): first the spans where it wins, from left to
   * right and cut to the range, then the empty groups.
   */
  forEachResolvedGroupSpan(from: number, to: number, visit: MatchSpanVisitor): void;
}
