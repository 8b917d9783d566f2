/*
 * Checks which group is found at a place in the text, using hand-written groups packed into the
 * form of an engine's result, so that no engine has to run. Worked cases pin down single rules:
 * priority, clipping to the range, empty groups and UTF-16 offsets. A random test then compares
 * the index with a plain answer worked out position by position, which shares no code with it.
 */
import { describe, expect, test } from "vitest";
import { MatchResult, type PackedMatchResult } from "../../../engines/index.ts";
import { MatchGroupIndex } from "./match-group-index.ts";
import type { MatchSpanVisitor } from "./match-spans.ts";

/** A group with its number and both ends; -1 and -1 for one that took no part. */
type Group = [groupNum: number, start: number, end: number];

/**
 * Lays the groups of all matches end to end; `matchGroupOffsets` tells where those of a match
 * begin and closes with the total, so matches of two groups and one group give 0, 2, 3. Arrays in
 * `extra` replace the computed ones, as they are spread last.
 */
function pack(matches: Group[][], extra: Partial<PackedMatchResult> = {}): PackedMatchResult {
  const groups = matches.flat();
  const matchGroupOffsets = [0];
  for (const match of matches) matchGroupOffsets.push(matchGroupOffsets.at(-1)! + match.length);
  return {
    offsets: new Int32Array(groups.flatMap(([, start, end]) => [start, end])),
    matchGroupOffsets: new Uint32Array(matchGroupOffsets),
    groupNums: new Uint32Array(groups.map(([groupNum]) => groupNum)),
    ...extra,
  };
}

function createIndex(matches: Group[][], extra?: Partial<PackedMatchResult>): MatchGroupIndex {
  const result = pack(matches, extra);
  return new MatchGroupIndex(new MatchResult(result, ""));
}

function collect(visitAll: (visit: MatchSpanVisitor) => void): Group[] {
  const visited: Group[] = [];
  visitAll(({ groupNum }, start, end) => visited.push([groupNum, start, end]));
  return visited;
}

const resolve = (index: MatchGroupIndex, from: number, to: number) =>
  collect((visit) => index.forEachResolvedGroupSpan(from, to, visit));

describe("spans that each show one group", () => {
  test.each<[string, Group[][], [from: number, to: number], Group[]]>([
    [
      "a group within a match",
      [
        [
          [0, 0, 10],
          [1, 2, 6],
        ],
      ],
      [0, 10],
      [
        [0, 0, 2],
        [1, 2, 6],
        [0, 6, 10],
      ],
    ],
    ["a match that reaches beyond the range", [[[0, 0, 10]]], [4, 8], [[0, 4, 8]]],
    ["ends in the wrong order", [[[0, 8, 3]]], [0, 10], [[0, 3, 8]]],
    ["nothing in an empty range", [[[0, 0, 10]]], [5, 5], []],
    ["no matches", [], [0, 10], []],
    ["a match that stands nowhere", [[[0, -1, -1]], [[0, 4, 5]]], [0, 10], [[0, 4, 5]]],
    [
      "empty groups after all others, one for each position",
      [
        [
          [0, 1, 1],
          [1, 1, 1],
        ],
        [
          [0, 3, 5],
          [1, 4, 4],
        ],
      ],
      [0, 10],
      [
        [0, 3, 5],
        [1, 1, 1],
        [1, 4, 4],
      ],
    ],
    [
      "matches that an engine reports out of order",
      [[[0, 300, 301]], [[0, 20, 21]], [[0, 900, 901]], [[0, 20, 30]]],
      [0, 1000],
      [
        [0, 20, 30],
        [0, 300, 301],
        [0, 900, 901],
      ],
    ],
  ])("%s", (_, matches, [from, to], expected) => {
    expect(resolve(createIndex(matches), from, to)).toEqual(expected);
  });

  test("of the captures of one group the one with the highest number wins", () => {
    const result = pack(
      [
        [
          [1, 0, 4],
          [1, 2, 6],
          [1, 0, 6],
        ],
      ],
      {
        captureNums: new Int32Array([2, 1, 0]),
      },
    );
    const index = new MatchGroupIndex(new MatchResult(result, ""));
    // The entries carry the captures 2, 1 and 0, so going by their order alone would let the last
    // one win everywhere. Instead capture 2 takes 0 to 4, capture 1 keeps only 4 to 6 of its 2 to
    // 6, and capture 0 stays hidden.
    expect(resolve(index, 0, 6)).toEqual([
      [1, 0, 4],
      [1, 4, 6],
    ]);
  });
});

test("groups at a position come with the winner last; an empty one counts as one character", () => {
  const index = createIndex([
    [
      [0, 0, 6],
      [2, 4, 6],
      [1, 5, 5],
    ],
  ]);
  const at = (pos: number) => collect((visit) => index.forEachGroupAt(pos, visit));
  // Group 1 is empty at 5 and is found there as if it reached to 6, but not at 4.
  expect(at(5)).toEqual([
    [0, 0, 6],
    [1, 5, 5],
    [2, 4, 6],
  ]);
  expect(at(4)).toEqual([
    [0, 0, 6],
    [2, 4, 6],
  ]);
  // Ends are exclusive, so the groups that end at 6 are not found there.
  expect([at(6), at(-1)]).toEqual([[], []]);
});

test("positions are in UTF-16 code units where the engine counts in others", () => {
  const index = createIndex([[[0, 4, 5]]], { utf16Offsets: new Int32Array([2, 3]) });
  expect(resolve(index, 0, 10)).toEqual([[0, 2, 3]]);
});

/** Answers the same questions by looking at everything. */
function resolveSlowly(matches: Group[][], from: number, to: number): Group[] {
  const groups = matches.flat().map((group, entry) => ({ group, entry }));
  // The random groups have no capture numbers, so the index too decides by group number and then
  // by entry.
  const findWinner = (touches: (group: Group) => boolean) =>
    groups
      .filter(({ group }) => touches(group))
      .sort((a, b) => a.group[0] - b.group[0] || a.entry - b.entry)
      .at(-1);
  const spans: { entry: number; span: Group }[] = [];
  const empty: Group[] = [];
  for (let pos = from; pos < to; pos++) {
    const winner = findWinner(([, start, end]) => start <= pos && pos < end);
    const last = spans.at(-1);
    // Entries are compared, not group numbers: touching spans of the same group number stay apart
    // when they come from different matches.
    if (winner && last?.entry === winner.entry && last.span[2] === pos) last.span[2]++;
    else if (winner) spans.push({ entry: winner.entry, span: [winner.group[0], pos, pos + 1] });
    const emptyWinner = findWinner(([, start, end]) => start === pos && end === pos);
    if (emptyWinner) empty.push(emptyWinner.group);
  }
  return [...spans.map(({ span }) => span), ...empty];
}

test("answers as if everything had been looked at, whatever overlaps", () => {
  let seed = 1;
  const random = (limit: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % limit;
  };
  for (let round = 0; round < 300; round++) {
    const size = round % 2 ? 10 : 200;
    const matches = Array.from({ length: random(size) }, () =>
      Array.from({ length: 1 + random(4) }, (_, groupNum): Group => {
        // Starts are drawn freely, so matches come out of order and groups can lie outside group 0
        // of their match; a drawn length of 0 makes an empty group.
        const start = random(3 * size);
        return [groupNum, start, start + random(8)];
      }),
    );
    const from = random(2 * size);
    const to = from + random(20);
    const index = createIndex(matches);
    expect(resolve(index, from, to)).toEqual(resolveSlowly(matches, from, to));
    // An empty group counts as one character: at 5 it touches the range from 5 to 6, but not the
    // one from 6 to 7.
    const touching = matches.filter((groups) =>
      groups.some(([, start, end]) => start < to && Math.max(start + 1, end) > from),
    );
    // An empty range must give 0, although the filter above still finds groups that stretch across
    // its position.
    expect(index.countMatchesOverlapping(from, to)).toBe(from < to ? touching.length : 0);
  }
});
