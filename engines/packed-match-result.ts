/**
 * Every match of a run as flat arrays, whose buffers cross from worker to page without a copy.
 *
 * An entry is one group of one match. Entries are numbered through the whole result; those of one
 * match stand together, in the order in which the engine reports them.
 */
export interface PackedMatchResult {
  /**
   * Start and end of each entry in the engine's own unit, -1 and -1 for a group that took no part.
   * The unit is UTF-16 code units unless `utf16Offsets` is there.
   */
  offsets: Int32Array<ArrayBuffer>;
  /** The same pairs in UTF-16 code units, from engines that count in another unit. */
  utf16Offsets?: Int32Array<ArrayBuffer>;
  /** First entry of each match, then the number of all entries. */
  matchGroupOffsets: Uint32Array<ArrayBuffer>;
  /** Group number of each entry; 0 is the whole match. */
  groupNums: Uint32Array<ArrayBuffer>;
  /** From engines that report every capture of a group: its number within the group, or -1. */
  captureNums?: Int32Array<ArrayBuffer>;
  /** Indexed by group number; may have holes. */
  groupNames?: (string | null)[];
  /** Mark in force at the end of a match, by the index of the match. */
  marks?: Record<number, string>;
  /** Text of each entry, from an engine that cannot say where its groups stand. */
  fallbackContents?: (string | null)[];
}

/** One group of one match, decoded. */
export interface MatchGroup {
  isParticipating: boolean;
  groupNum: number;
  /** In the engine's own unit; paint with `getMatchGroupRange` instead. */
  start: number | null;
  end: number | null;
  content: string;
  /** Index of the match. */
  match: number;
  /** In UTF-16 code units; absent when `start` and `end` already are. */
  startUtf16?: number | null;
  endUtf16?: number | null;
  groupName?: string | null;
  mark?: string | null;
  captureNum?: number;
}

/** The layout of a result in which every match has the groups 0 to `groupCount` - 1, in order. */
export function createUniformGroupLayout(
  matchCount: number,
  groupCount: number,
): Pick<PackedMatchResult, "matchGroupOffsets" | "groupNums"> {
  const matchGroupOffsets = new Uint32Array(matchCount + 1);
  const groupNums = new Uint32Array(matchCount * groupCount);
  for (let match = 0; match <= matchCount; match++) matchGroupOffsets[match] = match * groupCount;
  // Group 0 is there already.
  for (let group = 1; group < groupCount; group++) {
    for (let entry = group; entry < groupNums.length; entry += groupCount) groupNums[entry] = group;
  }
  return { matchGroupOffsets, groupNums };
}

/** The buffers to hand over with the reply, each once; several arrays may be views of one buffer. */
export function getTransferBuffers(result: PackedMatchResult): ArrayBuffer[] {
  const arrays = [
    result.offsets,
    result.utf16Offsets,
    result.matchGroupOffsets,
    result.groupNums,
    result.captureNums,
  ];
  return [...new Set(arrays.flatMap((array) => (array ? [array.buffer] : [])))];
}

/** Decodes entry `entry`, which must belong to match `match`. */
export function decodeMatchGroup(
  result: PackedMatchResult,
  testString: string,
  entry: number,
  match: number,
): MatchGroup {
  const { utf16Offsets, fallbackContents, groupNames, marks } = result;
  const groupNum = result.groupNums[entry] ?? 0;
  const start = readOffset(result.offsets, 2 * entry);
  const end = readOffset(result.offsets, 2 * entry + 1);
  const startUtf16 = utf16Offsets ? readOffset(utf16Offsets, 2 * entry) : start;
  const endUtf16 = utf16Offsets ? readOffset(utf16Offsets, 2 * entry + 1) : end;
  const fallbackContent = fallbackContents?.[entry] ?? null;

  const group: MatchGroup = {
    isParticipating: fallbackContents ? fallbackContent !== null : start !== null,
    groupNum,
    start,
    end,
    content: fallbackContents
      ? (fallbackContent ?? "")
      : startUtf16 !== null && endUtf16 !== null
        ? testString.substring(startUtf16, endUtf16)
        : "",
    match,
  };
  if (utf16Offsets) {
    group.startUtf16 = startUtf16;
    group.endUtf16 = endUtf16;
  }
  if (groupNames) group.groupName = groupNames[groupNum] ?? null;
  if (marks && groupNum === 0) group.mark = marks[match] ?? null;
  const captureNum = result.captureNums?.[entry] ?? -1;
  if (captureNum !== -1) group.captureNum = captureNum;
  return group;
}

/**
 * The stretch of the test string to paint for a group, in UTF-16 code units, or null for none.
 * Ordered, although a group's end may lie before its start (\K in a lookahead does that).
 */
export function getMatchGroupRange(group: MatchGroup): { start: number; end: number } | null {
  const start = group.startUtf16 ?? group.start;
  const end = group.endUtf16 ?? group.end;
  return start === null || end === null
    ? null
    : { start: Math.min(start, end), end: Math.max(start, end) };
}

function readOffset(offsets: Int32Array, index: number): number | null {
  const offset = offsets[index];
  return offset === undefined || offset === -1 ? null : offset;
}
