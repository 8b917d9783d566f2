/*
 * Runs the built Python engine through the shared match and substitute helpers and compares
 * offsets, replaced texts and error messages. Most tests use one engine opened at the top, so each
 * also depends on the state that earlier ones left behind. The test of the memory limit opens an
 * engine of its own with a lower bound.
 */
import { expect, test } from "vitest";
import { measureGrowth } from "../shared/measure-growth.ts";
import { match as runMatch, substitute } from "../shared/test-runs.ts";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

const match = (regex: string, flags: string, testString: string, run = engine) =>
  runMatch(run, [regex, flags, testString]).packedMatchResult;

const replace = (
  request: Parameters<typeof substitute>[1],
  options: Parameters<typeof substitute>[2] = {},
  run = engine,
) => substitute(run, request, options);

test("finds all matches with their groups, in code points and in UTF-16", () => {
  // The emoji is one code point but two UTF-16 units, so b stands at 2 in offsets and at 3 in
  // utf16Offsets. A group that took no part has -1 in both.
  expect(match("(?P<y>b)|(c)", "g", "é😀bc")).toEqual({
    offsets: Int32Array.of(2, 3, 2, 3, -1, -1, 3, 4, -1, -1, 3, 4),
    utf16Offsets: Int32Array.of(3, 4, 3, 4, -1, -1, 4, 5, -1, -1, 4, 5),
    matchGroupOffsets: Uint32Array.of(0, 3, 6),
    groupNums: Uint32Array.of(0, 1, 2, 0, 1, 2),
    groupNames: [null, "y", null],
  });
});

test.each<[regex: string, flags: string, text: string, positions: number[]]>([
  ["a", "", "aaa", [0, 1]],
  ["x", "g", "aaa", []],
  ["^b", "gm", "b\nb", [0, 1, 2, 3]],
  ["a . c", "gsx", "a\nc", [0, 3]],
  ["É", "gi", "é", [0, 1]],
  [String.raw`\w`, "gu", "é", [0, 1]],
  [String.raw`\w`, "ga", "é", []],
  [String.raw`\N{GREEK SMALL LETTER ALPHA}`, "g", "α", [0, 1]],
  ["", "g", "😀", [0, 0, 2, 2]],
  ["\ufeff\0", "g", "\ufeff\0", [0, 2]],
])("runs %j with the flags %j over %j", (regex, flags, text, positions) => {
  // Compares UTF-16 places: the empty pattern over one emoji matches at 0 and 2, where code points
  // would give 0 and 1.
  expect([...match(regex, flags, text).utf16Offsets!]).toEqual(positions);
});

test.each<[regex: string, flags: string, text: string, by: string, result: string, count: number]>([
  ["b(.)", "g", "abc bd", String.raw`<\1>`, "a<c> <d>", 2],
  ["b(?P<x>.)", "", "abc bd", String.raw`\n\g<x>`, "a\nc bd", 1],
  [".", "gs", "😀\ufeff", "", "", 2],
  ["x", "g", "é", "y", "é", 0],
])("replaces %j with the flags %j in %j by %j", (regex, flags, text, by, result, count) => {
  expect(replace([regex, flags, text, by])).toEqual({ result, replacements: count });
});

test("extraction joins the expanded replacements alone", () => {
  const extractionMode = true;
  const extract = (text: string, by: string) =>
    replace(["b(.)", "g", text, by], { extractionMode });
  expect(extract("abc bd", String.raw`<\1>`)).toEqual({ result: "<c><d>", replacements: 2 });
  // An empty replacement still counts: both matches are replaced, though nothing is left to join.
  expect(extract("abc bd", "")).toEqual({ result: "", replacements: 2 });
  expect(extract("none", "x")).toEqual({ result: "", replacements: 0 });
});

test.each([
  ["(", "Failed to compile Python pattern"],
  [`${"(".repeat(2000)}a${")".repeat(2000)}`, "regular expression is too large"],
])("says why %j cannot be compiled, and goes on with the pattern before", (regex, message) => {
  // The lone parenthesis is refused by Python, which the module answers with 0; the 2000 nested
  // groups come back as TOO_LARGE.
  expect(() => match(regex, "g", "a")).toThrow(message);
  expect(match("a", "g", "a").offsets).toHaveLength(2);
});

test("an unknown group in a replacement is an error of the engine", () => {
  // The pattern has no groups, so Python raises an ordinary exception; check puts the name of the
  // call before its -1.
  expect(() => replace(["a", "g", "a", String.raw`\2`])).toThrow(
    "svlb_regex_replace_buf failed: -1",
  );
});

test("what does not fit into the memory is an error, after which the next run works", async () => {
  const tight = await openEngine(40 * 1024 * 1024);
  const text = "a".repeat(1_000_000);
  // Four empty groups match at 1,000,001 places. With the whole match that makes 5 groups of 16
  // bytes each, about 80 MB, twice what this engine may have.
  expect(() => match("()()()()", "g", text, tight)).toThrow("ENGINE_MEMORY_ERROR");
  // Each of the million matches becomes 50 characters, so the new text alone would need 50 MB.
  const growing = String.raw`\g<0>`.repeat(50);
  expect(() => replace(["a", "g", text, growing], {}, tight)).toThrow("ENGINE_MEMORY_ERROR");
  expect(match("a+", "g", text, tight).offsets).toEqual(Int32Array.of(0, 1_000_000));
});

test("a run that breaks the engine is followed by one that works", () => {
  const { module } = engine;
  const findMatches = module.svlb_regex_match_buf;
  // The handle is an address far beyond the end of the memory, so the program traps instead of
  // answering a failure. The replaced call is never put back: the second match can succeed only on
  // a new module.
  module.svlb_regex_match_buf = () => findMatches(0xfffffff0, 0, 0, 1, 0);
  expect(() => match("(a)", "g", "a")).toThrow();
  expect(match("(a)", "g", "a").offsets).toHaveLength(4);
});

test("many runs leave the memory as large as it was", () => {
  const run = (index: number) => {
    // The index makes every pattern a new one, so that compiled patterns have to be freed along
    // the way. The refused pattern below covers the path of failure too.
    match(`(?P<n${index}>a)|[b-z]${index}`, "g", "a".repeat(1000 + index));
    replace([`a{${index}}`, "g", "a".repeat(2000), "b"]);
    expect(() => match(`(${index}`, "g", "")).toThrow();
  };
  const getSize = () => engine.module.memory.buffer.byteLength;
  expect(measureGrowth(run, { getSize })).toBe(0);
});
