import { type MatchGroup, MatchResult, type PackedMatchResult } from "../../../engines/index.ts";
import { runAtOnce, runInSlices } from "../../../page/index.ts";
import type { MatchLookup } from "../../text-editor/index.ts";
import {
  buildMatchRangeIndex,
  countMatchesBefore,
  countOverlappingMatches,
  findOverlappingEntries,
  type GroupPositions,
  getEntryEnd,
  getEntryStart,
  type MatchRangeIndex,
} from "./match-range-index.ts";
import type { MatchSpans, MatchSpanVisitor } from "./match-spans.ts";
import { visitResolvedEmptyEntries, visitResolvedSpans } from "./resolved-spans.ts";

/** Gets a group with a start and an end, in UTF-16 code units. */
export type MatchGroupVisitor = (group: MatchGroup, start: number, end: number) => void;

/**
 * Finds the match groups of a run's result by their place in the text. A group that is empty is found
 * at the character after it. Where several groups stand, the higher group number wins, and of the
 * captures of one group the later one: so a match lies beneath all of its groups.
 *
 * The index is built by `prepare`, else by the first question.
 */
export class MatchGroupIndex implements MatchLookup, MatchSpans {
  readonly #result: MatchResult;
  readonly #groups: GroupPositions;
  #ranges: MatchRangeIndex | undefined;

  constructor(result: MatchResult) {
    const { utf16Offsets, offsets, matchGroupOffsets } = result.packedMatchResult;
    this.#result = result;
    this.#groups = { positions: utf16Offsets ?? offsets, matchGroupOffsets };
  }

  /** Gets ready for questions; gives way to the page when there are very many matches. */
  async prepare(): Promise<void> {
    this.#ranges ??= await runInSlices(buildMatchRangeIndex(this.#groups));
  }

  /** Visits the groups at a position, the winner last. */
  forEachGroupAt(pos: number, visit: MatchGroupVisitor): void {
    if (pos >= 0) this.forEachGroupOverlapping(pos, pos + 1, visit);
  }

  /** Visits the groups that touch [from, to), each with its whole extent, the winner last. */
  forEachGroupOverlapping(from: number, to: number, visit: MatchGroupVisitor): void {
    for (const entry of this.#findEntries(from, to).sort(this.#comparePriority)) {
      const group = this.#result.getGroup(entry, this.#getMatchOfEntry(entry));
      visit(group, getEntryStart(this.#groups, entry), getEntryEnd(this.#groups, entry));
    }
  }

  countMatchesOverlapping(from: number, to: number): number {
    return from < to ? countOverlappingMatches(this.#groups, this.#getRanges(), from, to) : 0;
  }

  forEachResolvedGroupSpan(from: number, to: number, visit: MatchSpanVisitor): void {
    const { groupNums } = this.#result.packedMatchResult;
    const filled: number[] = [];
    const empty: number[] = [];
    for (const entry of this.#findEntries(from, to)) {
      const isEmpty = getEntryStart(this.#groups, entry) === getEntryEnd(this.#groups, entry);
      (isEmpty ? empty : filled).push(entry);
    }
    const visitSpan = (entry: number, start: number, end: number) =>
      visit({ groupNum: groupNums[entry]!, match: this.#getMatchOfEntry(entry) }, start, end);
    visitResolvedSpans(this.#groups, filled, this.#comparePriority, from, to, visitSpan);
    visitResolvedEmptyEntries(this.#groups, empty, this.#comparePriority, visitSpan);
  }

  /** Whether a character belongs to any group. */
  coversCharacter(pos: number): boolean {
    return this.#findEntries(pos, pos + 1).some(
      (entry) => getEntryStart(this.#groups, entry) !== getEntryEnd(this.#groups, entry),
    );
  }

  countMatchesBefore(pos: number): number {
    return countMatchesBefore(this.#groups, this.#getRanges(), pos);
  }

  #findEntries(from: number, to: number): number[] {
    if (from >= to) return [];
    return findOverlappingEntries(this.#groups, this.#getRanges(), from, to);
  }

  #getRanges(): MatchRangeIndex {
    this.#ranges ??= runAtOnce(buildMatchRangeIndex(this.#groups));
    return this.#ranges;
  }

  readonly #comparePriority = (a: number, b: number): number => {
    const { groupNums, captureNums } = this.#result.packedMatchResult;
    return (
      groupNums[a]! - groupNums[b]! || (captureNums?.[a] ?? -1) - (captureNums?.[b] ?? -1) || a - b
    );
  };

  /** The last match whose first entry is not behind this one. */
  #getMatchOfEntry(entry: number): number {
    const { matchGroupOffsets } = this.#groups;
    let match = 0;
    for (let end = matchGroupOffsets.length - 1; match + 1 < end; ) {
      const middle = (match + end) >>> 1;
      if (matchGroupOffsets[middle]! <= entry) match = middle;
      else end = middle;
    }
    return match;
  }
}

const noMatches: PackedMatchResult = {
  offsets: new Int32Array(),
  matchGroupOffsets: new Uint32Array(1),
  groupNums: new Uint32Array(),
};

/** Stands wherever no result is known. */
export const emptyMatchGroupIndex = new MatchGroupIndex(new MatchResult(noMatches, ""));
