/*
 * Has the library run the pattern and cuts the block of numbers it answers with into the parts of
 * a packed result. The block is copied before its view is disposed of, and the parts share that
 * copy. Group names are fetched last, as they belong to the latest pattern.
 */
import type { MatchPayload } from "../engine.ts";
import type { PackedMatchResult } from "../packed-match-result.ts";
import type { DotnetHelpers } from "./dotnet-helpers.ts";
import { readDotnetPattern } from "./dotnet-pattern.ts";

/** Finds all matches, or without the flag g the first one, with every capture of each group. */
export function findMatches(helpers: DotnetHelpers, payload: MatchPayload): PackedMatchResult {
  const { pattern, options, isGlobal } = readDotnetPattern(payload);
  const view = helpers.RegexMatches(pattern, payload.testString, options, isGlobal);
  let block: Int32Array<ArrayBuffer>;
  try {
    block = view.slice();
  } finally {
    view.dispose();
  }

  // Five lengths, then as many sections.
  let end = 5;
  // Each call moves `end` on, so sections must be taken in the order of their lengths.
  const takeSection = (index: number) => {
    const start = end;
    end += block[index]!;
    return block.subarray(start, end);
  };
  const toUnsigned = ({ buffer, byteOffset, length }: Int32Array<ArrayBuffer>) =>
    new Uint32Array(buffer, byteOffset, length);
  // For `(a)|b` over "ab" the lengths are 8, 3, 4, 0, 0: four entries with two positions each, and
  // a closing third match start.
  const offsets = takeSection(0);
  const matchGroupOffsets = toUnsigned(takeSection(1));
  const groupNums = toUnsigned(takeSection(2));
  const captureNums = takeSection(3);
  const namedGroups = takeSection(4);

  // Indexed by group number: `(a)(?<y>b)` puts y at 2 and leaves 0 and 1 empty.
  const groupNames: (string | null)[] = [];
  for (const [index, name] of helpers.RegexGroupNames().entries()) {
    groupNames[namedGroups[index]!] = name;
  }
  return {
    offsets,
    matchGroupOffsets,
    groupNums,
    groupNames,
    ...(captureNums.length > 0 && { captureNums }),
  };
}
