/*
 * Builds packed results by hand, without an engine, and checks how they are laid out, decoded
 * through MatchResult, turned into ranges to paint and listed for transfer. Offsets come in pairs,
 * one pair for each entry, and entries run match by match.
 */
import { expect, test } from "vitest";
import { MatchResult } from "./match-result.ts";
import {
  createUniformGroupLayout,
  getMatchGroupRange,
  getTransferBuffers,
  type PackedMatchResult,
} from "./packed-match-result.ts";

const decode = (result: PackedMatchResult, testString: string) =>
  new MatchResult(result, testString).getMatchResult();

/**
 * Packs matches that all have the same groups; offsets needs 2 * matchCount * groupCount numbers.
 * Fields in rest are spread last and so replace those built here, offsets included.
 */
function pack(
  matchCount: number,
  groupCount: number,
  offsets: number[],
  rest: Partial<PackedMatchResult> = {},
): PackedMatchResult {
  return {
    offsets: Int32Array.from(offsets),
    ...createUniformGroupLayout(matchCount, groupCount),
    ...rest,
  };
}

test("lays out matches that all have the same groups", () => {
  // Match 1 owns entries 3 to 5: its first entry is 3, and the closing 6 is both its end and the
  // number of all entries. With no matches that closing number alone is left, so matchCount comes
  // out as 0.
  expect(createUniformGroupLayout(2, 3)).toEqual({
    matchGroupOffsets: Uint32Array.of(0, 3, 6),
    groupNums: Uint32Array.of(0, 1, 2, 0, 1, 2),
  });
  expect(createUniformGroupLayout(0, 5)).toEqual({
    matchGroupOffsets: Uint32Array.of(0),
    groupNums: new Uint32Array(),
  });
});

test("decodes groups that took part, took none, or are empty", () => {
  // (b)?(c*) over "ac"
  const result = pack(2, 3, [0, 0, -1, -1, 0, 0, 1, 2, -1, -1, 1, 2]);
  // Groups 1 and 2 of the first match both have empty content; what tells them apart is -1, -1,
  // decoded to null, against the real position 0, 0.
  expect(decode(result, "ac")).toEqual([
    [
      { isParticipating: true, groupNum: 0, start: 0, end: 0, content: "", match: 0 },
      { isParticipating: false, groupNum: 1, start: null, end: null, content: "", match: 0 },
      { isParticipating: true, groupNum: 2, start: 0, end: 0, content: "", match: 0 },
    ],
    [
      { isParticipating: true, groupNum: 0, start: 1, end: 2, content: "c", match: 1 },
      { isParticipating: false, groupNum: 1, start: null, end: null, content: "", match: 1 },
      { isParticipating: true, groupNum: 2, start: 1, end: 2, content: "c", match: 1 },
    ],
  ]);
  expect(decode(pack(0, 3, []), "ac")).toEqual([]);
});

test("takes text and range from the UTF-16 offsets when the engine counts bytes", () => {
  // In UTF-8 é takes two bytes, so x stands at 2 to 3 in bytes but at 1 to 2 in code units.
  // Cutting the string by the byte offsets would give an empty text.
  const result = pack(1, 1, [2, 3], { utf16Offsets: Int32Array.of(1, 2) });
  const group = decode(result, "éx")[0]![0]!;
  expect(group).toMatchObject({ start: 2, end: 3, startUtf16: 1, endUtf16: 2, content: "x" });
  expect(getMatchGroupRange(group)).toEqual({ start: 1, end: 2 });
});

test("adds names, marks and capture numbers only where the engine sends them", () => {
  // Capture number 0 must be kept, while -1 leaves the property out. A mark belongs to group 0
  // alone: null where its match has none, and absent from the other groups.
  const result = pack(2, 2, [0, 1, 0, 1, 1, 2, -1, -1], {
    groupNames: [null, "first"],
    marks: { 1: "here" },
    captureNums: Int32Array.of(-1, 0, -1, -1),
  });
  const [first, second] = decode(result, "ab");
  expect(first![0]).toMatchObject({ groupName: null, mark: null });
  expect(first![0]).not.toHaveProperty("captureNum");
  expect(first![1]).toMatchObject({ groupName: "first", captureNum: 0 });
  expect(first![1]).not.toHaveProperty("mark");
  expect(second![0]).toMatchObject({ mark: "here" });
});

test("a range is ordered, though a group may end before it starts", () => {
  const [backwards, missing] = decode(pack(1, 2, [5, 3, -1, -1]), "abcdef")[0]!;
  // The content is right although start exceeds end, because substring swaps its arguments: 5 and
  // 3 give "de".
  expect(backwards).toMatchObject({ start: 5, end: 3, content: "de" });
  expect(getMatchGroupRange(backwards!)).toEqual({ start: 3, end: 5 });
  expect(getMatchGroupRange(missing!)).toBeNull();
});

test("hands over a shared buffer once", () => {
  // Two views of two 4-byte numbers fill the 16 bytes, the second from byte 8. Naming a buffer
  // twice in a transfer list makes postMessage throw.
  const shared = new ArrayBuffer(16);
  const result = pack(1, 1, [], {
    offsets: new Int32Array(shared, 0, 2),
    utf16Offsets: new Int32Array(shared, 8, 2),
  });
  expect(getTransferBuffers(result)).toEqual([
    shared,
    result.matchGroupOffsets.buffer,
    result.groupNums.buffer,
  ]);
});
