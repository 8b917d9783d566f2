/**
 * Where the groups of a result stand. An entry is one group of one match; those of match `i` are
 * `matchGroupOffsets[i]` up to, not including, `matchGroupOffsets[i + 1]`.
 */
export interface GroupPositions {
  /** Both ends of each entry in UTF-16 code units, in any order; -1 when it took no part. */
  positions: Int32Array;
  matchGroupOffsets: Uint32Array;
}

/**
 * Answers which matches touch a range, without looking at the others. It holds next to nothing of
 * its own: the page has to wait for new memory longer than for a second look at the positions.
 */
export interface MatchRangeIndex {
  /** The matches that stand somewhere, by their start; null when all do and are in that order. */
  matchIds: Uint32Array | null;
  matchCount: number;
  /**
   * A tree of maxima. Leaf `leafCount + b` holds the last end in block `b` of the matches, and node
   * `n` the last end below it; its children are `2 * n` and `2 * n + 1`.
   */
  maxEnds: Uint32Array;
  /** A power of two. */
  leafCount: number;
}

/** Matches in a block. */
const BLOCK = 64;
/** Matches that are looked at in one step of the work. */
const STEP = 100 * BLOCK;

/** The start of a match that stands nowhere. */
const NOWHERE = 0xffff_ffff;

export function getEntryStart({ positions }: GroupPositions, entry: number): number {
  return Math.min(positions[2 * entry]!, positions[2 * entry + 1]!);
}

export function getEntryEnd({ positions }: GroupPositions, entry: number): number {
  return Math.max(positions[2 * entry]!, positions[2 * entry + 1]!);
}

/** The first start among the entries of a match. */
function getMatchStart({ positions, matchGroupOffsets }: GroupPositions, match: number): number {
  let start = NOWHERE;
  const last = 2 * matchGroupOffsets[match + 1]!;
  for (let index = 2 * matchGroupOffsets[match]!; index < last; index += 2) {
    const a = positions[index]!;
    const b = positions[index + 1]!;
    if (a !== -1 && b !== -1) start = Math.min(start, a, b);
  }
  return start;
}

/** The last end among the entries of a match. */
function getMatchEnd({ positions, matchGroupOffsets }: GroupPositions, match: number): number {
  let end = 0;
  const last = 2 * matchGroupOffsets[match + 1]!;
  for (let index = 2 * matchGroupOffsets[match]!; index < last; index += 2) {
    const a = positions[index]!;
    const b = positions[index + 1]!;
    if (a !== -1 && b !== -1) end = Math.max(end, getOccupiedEnd(a, b));
  }
  return end;
}

/** An empty group takes the place of the character after it, so that it can be found at all. */
function getOccupiedEnd(a: number, b: number): number {
  return a === b ? a + 1 : Math.max(a, b);
}

/** Builds the index in steps of less than a millisecond, however many matches there are. */
export function* buildMatchRangeIndex(groups: GroupPositions): Generator<void, MatchRangeIndex> {
  const allCount = groups.matchGroupOffsets.length - 1;
  let isSorted = true;
  for (let first = 0; isSorted && first < allCount; first += STEP) {
    isSorted = areInOrder(groups, first, Math.min(first + STEP, allCount));
    yield;
  }
  const matchIds = isSorted ? null : sortMatches(groups);
  const matchCount = matchIds?.length ?? allCount;

  let leafCount = 1;
  while (leafCount * BLOCK < matchCount) leafCount *= 2;
  const maxEnds = new Uint32Array(2 * leafCount);
  for (let first = 0; first < matchCount; first += STEP) {
    const end = Math.min(first + STEP, matchCount);
    for (let place = first; place < end; place++) {
      const leaf = leafCount + Math.floor(place / BLOCK);
      const matchEnd = getMatchEnd(groups, matchIds ? matchIds[place]! : place);
      maxEnds[leaf] = Math.max(maxEnds[leaf]!, matchEnd);
    }
    yield;
  }
  for (let node = leafCount - 1; node > 0; node--) {
    maxEnds[node] = Math.max(maxEnds[2 * node]!, maxEnds[2 * node + 1]!);
  }
  return { matchIds, matchCount, maxEnds, leafCount };
}

/** Whether some matches, and the one before them, stand in the order of their starts. */
function areInOrder(groups: GroupPositions, first: number, end: number): boolean {
  let lastStart = first === 0 ? 0 : getMatchStart(groups, first - 1);
  for (let match = first; match < end; match++) {
    const start = getMatchStart(groups, match);
    if (start < lastStart || start === NOWHERE) return false;
    lastStart = start;
  }
  return true;
}

/**
 * The matches that stand somewhere, by their start, sorted byte by byte from the lowest. Those with
 * the same start keep their order.
 */
function sortMatches(groups: GroupPositions): Uint32Array {
  const starts = Uint32Array.from({ length: groups.matchGroupOffsets.length - 1 }, (_, match) =>
    getMatchStart(groups, match),
  );
  let from = Uint32Array.from(starts.keys()).filter((match) => starts[match] !== NOWHERE);
  let to = new Uint32Array(from.length);
  const largestStart = from.reduce((largest, match) => Math.max(largest, starts[match]!), 0);
  for (let shift = 0; shift < 32 - Math.clz32(largestStart); shift += 8) {
    const places = new Uint32Array(257);
    for (const match of from) places[((starts[match]! >>> shift) & 0xff) + 1]!++;
    for (let digit = 1; digit < 256; digit++) places[digit]! += places[digit - 1]!;
    for (const match of from) to[places[(starts[match]! >>> shift) & 0xff]!++] = match;
    [from, to] = [to, from];
  }
  return from;
}

/** How many matches start before a position. */
export function countMatchesBefore(
  groups: GroupPositions,
  { matchIds, matchCount }: MatchRangeIndex,
  pos: number,
): number {
  let count = 0;
  for (let end = matchCount; count < end; ) {
    const middle = (count + end) >>> 1;
    if (getMatchStart(groups, matchIds ? matchIds[middle]! : middle) < pos) count = middle + 1;
    else end = middle;
  }
  return count;
}

function touches({ positions }: GroupPositions, entry: number, from: number, to: number): boolean {
  const a = positions[2 * entry]!;
  const b = positions[2 * entry + 1]!;
  return a !== -1 && b !== -1 && Math.min(a, b) < to && getOccupiedEnd(a, b) > from;
}

/** The entries that touch [from, to): by the start of their match, and within it by their number. */
export function findOverlappingEntries(
  groups: GroupPositions,
  ranges: MatchRangeIndex,
  from: number,
  to: number,
): number[] {
  const { matchGroupOffsets } = groups;
  const found: number[] = [];
  // All later matches start behind the range.
  const candidateCount = countMatchesBefore(groups, ranges, to);
  visitMatchesEndingBehind(ranges, from, candidateCount, (match) => {
    const entriesEnd = matchGroupOffsets[match + 1]!;
    for (let entry = matchGroupOffsets[match]!; entry < entriesEnd; entry++) {
      if (touches(groups, entry, from, to)) found.push(entry);
    }
  });
  return found;
}

/** How many matches have an entry that touches [from, to). */
export function countOverlappingMatches(
  groups: GroupPositions,
  ranges: MatchRangeIndex,
  from: number,
  to: number,
): number {
  const { matchGroupOffsets } = groups;
  const earlierCount = countMatchesBefore(groups, ranges, from);
  // Those that start in the range touch it.
  let count = countMatchesBefore(groups, ranges, to) - earlierCount;
  visitMatchesEndingBehind(ranges, from, earlierCount, (match) => {
    const entriesEnd = matchGroupOffsets[match + 1]!;
    for (let entry = matchGroupOffsets[match]!; entry < entriesEnd; entry++) {
      if (touches(groups, entry, from, to)) {
        count++;
        return;
      }
    }
  });
  return count;
}

/**
 * Visits the matches that may end behind a position, among the first `candidateCount` by their start.
 */
function visitMatchesEndingBehind(
  { matchIds, maxEnds, leafCount }: MatchRangeIndex,
  pos: number,
  candidateCount: number,
  visitMatch: (match: number) => void,
): void {
  function visit(node: number, firstBlock: number, blocksEnd: number): void {
    if (firstBlock * BLOCK >= candidateCount || maxEnds[node]! <= pos) return;
    if (blocksEnd - firstBlock > 1) {
      const middle = (firstBlock + blocksEnd) / 2;
      visit(2 * node, firstBlock, middle);
      visit(2 * node + 1, middle, blocksEnd);
      return;
    }
    const end = Math.min(blocksEnd * BLOCK, candidateCount);
    for (let place = firstBlock * BLOCK; place < end; place++) {
      visitMatch(matchIds ? matchIds[place]! : place);
    }
  }
  visit(1, 0, leafCount);
}
