/**
 * Where the groups of a result stand. An entry is one group of one match; those of match `i` are
 * `matchGroupOffsets[i]` up to, not including, `matchGroupOffsets[i + 1]`.
 */
export interface GroupPositions {
  /** Both ends of each entry in UTF-16 code units, in any order; -1 when it took no part. */
  positions: Int32Array;
  matchGroupOffsets: Uint32Array;
}

/** Answers which matches touch a range, without looking at the others. */
export interface MatchRangeIndex {
  /** The matches that stand somewhere, by their start. */
  matchIds: Uint32Array;
  /** By the index of the match. */
  matchStarts: Uint32Array;
  /**
   * A tree of maxima. Leaf `leafCount + j` holds the end of match `matchIds[j]`, and node `n` the
   * largest end below it; its children are `2 * n` and `2 * n + 1`.
   */
  maxEnds: Uint32Array;
  /** A power of two. */
  leafCount: number;
}

const NOWHERE = 0xffff_ffff;

/** Matches that are looked at in one step. */
const STEP = 20_000;

export function getEntryStart({ positions }: GroupPositions, entry: number): number {
  return Math.min(positions[2 * entry]!, positions[2 * entry + 1]!);
}

export function getEntryEnd({ positions }: GroupPositions, entry: number): number {
  return Math.max(positions[2 * entry]!, positions[2 * entry + 1]!);
}

/** An empty group takes the place of the character after it, so that it can be found at all. */
function getOccupiedEnd(a: number, b: number): number {
  return a === b ? a + 1 : Math.max(a, b);
}

/** Builds the index in steps of a millisecond or so, however many matches there are. */
export function* buildMatchRangeIndex(groups: GroupPositions): Generator<void, MatchRangeIndex> {
  const matchCount = groups.matchGroupOffsets.length - 1;
  const matchStarts = new Uint32Array(matchCount);
  const matchEnds = new Uint32Array(matchCount);
  for (let first = 0; first < matchCount; first += STEP) {
    measureMatches(groups, first, Math.min(first + STEP, matchCount), matchStarts, matchEnds);
    yield;
  }
  const matchIds = sortMatches(matchStarts);
  yield;

  let leafCount = 1;
  while (leafCount < matchIds.length) leafCount *= 2;
  const maxEnds = new Uint32Array(2 * leafCount);
  for (let leaf = 0; leaf < matchIds.length; leaf++) {
    maxEnds[leafCount + leaf] = matchEnds[matchIds[leaf]!]!;
  }
  yield;
  for (let node = leafCount - 1; node > 0; node--) {
    maxEnds[node] = Math.max(maxEnds[2 * node]!, maxEnds[2 * node + 1]!);
  }
  return { matchIds, matchStarts, maxEnds, leafCount };
}

/** Finds the first start and the last end of some matches. */
function measureMatches(
  { positions, matchGroupOffsets }: GroupPositions,
  first: number,
  end: number,
  matchStarts: Uint32Array,
  matchEnds: Uint32Array,
): void {
  let entry = matchGroupOffsets[first]!;
  for (let match = first; match < end; match++) {
    let matchStart = NOWHERE;
    let matchEnd = 0;
    for (const entriesEnd = matchGroupOffsets[match + 1]!; entry < entriesEnd; entry++) {
      const a = positions[2 * entry]!;
      const b = positions[2 * entry + 1]!;
      if (a === -1 || b === -1) continue;
      matchStart = Math.min(matchStart, a, b);
      matchEnd = Math.max(matchEnd, getOccupiedEnd(a, b));
    }
    matchStarts[match] = matchStart;
    matchEnds[match] = matchEnd;
  }
}

/** The matches that stand somewhere, by their start. Most engines report them in that order. */
function sortMatches(matchStarts: Uint32Array): Uint32Array {
  const matchIds = new Uint32Array(matchStarts.length);
  let count = 0;
  let lastStart = 0;
  let largestStart = 0;
  let isSorted = true;
  for (let match = 0; match < matchStarts.length; match++) {
    const start = matchStarts[match]!;
    if (start === NOWHERE) continue;
    matchIds[count++] = match;
    if (start < lastStart) isSorted = false;
    lastStart = start;
    largestStart = Math.max(largestStart, start);
  }
  const present = matchIds.subarray(0, count);
  if (!isSorted) sortByStart(present, matchStarts, largestStart);
  return present;
}

/** Sorts matches by their start, byte by byte from the lowest; equal starts keep their order. */
function sortByStart(matchIds: Uint32Array, matchStarts: Uint32Array, largestStart: number): void {
  const significantBits = 32 - Math.clz32(largestStart);
  let from = matchIds;
  let to: Uint32Array = new Uint32Array(matchIds.length);
  for (let shift = 0; shift < significantBits; shift += 8) {
    const places = new Uint32Array(257);
    for (const id of from) places[((matchStarts[id]! >>> shift) & 0xff) + 1]!++;
    for (let digit = 1; digit < 256; digit++) places[digit]! += places[digit - 1]!;
    for (const id of from) to[places[(matchStarts[id]! >>> shift) & 0xff]!++] = id;
    [from, to] = [to, from];
  }
  if (from !== matchIds) matchIds.set(from);
}

/** The entries that touch [from, to): by the start of their match, and within it by their number. */
export function findOverlappingEntries(
  groups: GroupPositions,
  { matchIds, matchStarts, maxEnds, leafCount }: MatchRangeIndex,
  from: number,
  to: number,
): number[] {
  const { positions, matchGroupOffsets } = groups;
  const found: number[] = [];

  // Matches from here on start behind the range.
  let candidateCount = 0;
  for (let end = matchIds.length; candidateCount < end; ) {
    const middle = (candidateCount + end) >>> 1;
    if (matchStarts[matchIds[middle]!]! < to) candidateCount = middle + 1;
    else end = middle;
  }

  function visit(node: number, firstLeaf: number, leavesEnd: number): void {
    if (firstLeaf >= candidateCount || maxEnds[node]! <= from) return;
    if (leavesEnd - firstLeaf > 1) {
      const middle = (firstLeaf + leavesEnd) / 2;
      visit(2 * node, firstLeaf, middle);
      visit(2 * node + 1, middle, leavesEnd);
      return;
    }
    const match = matchIds[firstLeaf]!;
    const entriesEnd = matchGroupOffsets[match + 1]!;
    for (let entry = matchGroupOffsets[match]!; entry < entriesEnd; entry++) {
      if (positions[2 * entry] === -1 || positions[2 * entry + 1] === -1) continue;
      const start = getEntryStart(groups, entry);
      if (start < to && getOccupiedEnd(start, getEntryEnd(groups, entry)) > from) found.push(entry);
    }
  }
  visit(1, 0, leafCount);
  return found;
}
