/*
 * Checks the RE2 engine from its matches to its errors and its use of memory. Most tests go
 * through one shared engine from openEngine, so a failed run must not spoil the next. The test of
 * a full memory instead calls findMatches on a state of its own, where no renewal can hide what
 * happens.
 */
import type { EngineError } from "@sievelab/worker-client";
import { expect, test } from "vitest";
import type { Engine } from "../engine.ts";
import { isOutOfMemoryError } from "../engine-error-codes.ts";
import { measureGrowth } from "../shared/measure-growth.ts";
import { fillMemory, match as run } from "../shared/test-runs.ts";
import { findMatches } from "./find-matches.ts";
import { openEngine } from "./open-engine.ts";
import { createRe2Engine } from "./re2-engine.ts";

const engine = await openEngine();

const match = (...args: Parameters<typeof run>) => run(...args).packedMatchResult;

test("groups come with their names, and with their places in bytes and in UTF-16", () => {
  // Offsets count bytes here: é takes two and the emoji four, so b stands at 7. In UTF-16 they
  // take one and two units, which puts it at 4.
  expect(match(engine, ["(?P<first>é)(?<other>.)|(b)", "g", "aé\u{1f600}b"])).toEqual({
    offsets: new Int32Array([1, 7, 1, 3, 3, 7, -1, -1, 7, 8, -1, -1, -1, -1, 7, 8]),
    utf16Offsets: new Int32Array([1, 4, 1, 2, 2, 4, -1, -1, 4, 5, -1, -1, -1, -1, 4, 5]),
    matchGroupOffsets: new Uint32Array([0, 4, 8]),
    groupNums: new Uint32Array([0, 1, 2, 3, 0, 1, 2, 3]),
    groupNames: [null, "first", "other", null],
  });
});

// The UTF-16 offsets of all groups, in the order of the matches.
test.each<[regex: string, flags: string, testString: string, offsets: number[]]>([
  ["a", "", "aaa", [0, 1]],
  ["a", "g", "bbb", []],
  ["", "g", "", [0, 0]],
  // As in Go, an empty match right behind another one is none.
  ["a*", "g", "baaac", [0, 0, 1, 4, 5, 5]],
  ["a*", "g", "\u{1f600}a", [0, 0, 2, 3]],
  ["^b$", "g", "a\nb", []],
  ["^b$", "gm", "a\nb", [2, 3]],
  ["a.B", "gis", "A\nb", [0, 3]],
  ["a+", "gU", "aa", [0, 1, 1, 2]],
  ["a|ab", "g", "ab", [0, 1]],
  ["\\bé", "g", "é aé", [3, 4]],
  ["\\B", "g", "aéb \u{1f600}a", [4, 4]],
  ["\\B|b", "", "aéb", [2, 3]],
  ["\ud800a\0b", "g", "\ud800a\0b", [0, 4]],
  ["(a+)+$", "", `${"a".repeat(100)}b`, []],
])("/%s/%s over %j", (regex, flags, testString, offsets) => {
  // Empty matches never fall inside a character: a* over an emoji and an a gives 0, 0 and then 2,
  // 3, with nothing at 1.
  expect(Array.from(match(engine, [regex, flags, testString]).utf16Offsets ?? [])).toEqual(offsets);
});

test("the places of many matches are right to the last one", () => {
  const { utf16Offsets } = match(engine, ["\\S+", "g", "é\u{1f600} ".repeat(100_000)]);
  expect(utf16Offsets).toHaveLength(200_000);
  // Each repetition is 4 units long, of which the match covers the first 3. Even indexes hold
  // starts and odd ones ends: index 2 must be 4, and index 3 must be 4 + 3 = 7.
  const isWrong = (offset: number, index: number) => offset !== 4 * (index >> 1) + 3 * (index & 1);
  expect(utf16Offsets?.findIndex(isWrong)).toBe(-1);
});

test.each([
  ["(a", "", "missing ): (a"],
  ["(?=a)", "", "invalid perl operator: (?="],
  ["a{1001}", "", "invalid repetition size: {1001}"],
  // Only one g asks for all matches.
  ["a", "ggi", "invalid perl operator: (?g"],
  ["(((\\pL{100}){10}){10}){10}", "", "invalid repetition size: {10}"],
])("/%s/%s fails with %s", (regex, flags, value) => {
  // The message is compared with the error's property named value, hence the name of the
  // parameter.
  expect(() => match(engine, [regex, flags, "a"])).toThrow(expect.objectContaining({ value }));
  // The engine goes on as if nothing had been.
  expect(match(engine, ["a", "g", "ba"]).offsets).toEqual(new Int32Array([1, 2]));
});

test("matches, patterns and texts that do not fit in the memory are errors", async () => {
  // By itself an engine without memory would be renewed after the first of them.
  const state = createRe2Engine((await openEngine()).module);
  // Offers just the one method that the shared match helper needs, bound to this state.
  const full: Pick<Engine, "match"> = { match: (payload) => findMatches(state, payload) };
  const text = "a".repeat(200_000);
  match(full, ["a", "", text]);
  // Comes after a first run that still had room, so the failures below stem from the filled memory
  // and not from the setup.
  fillMemory(state.module);
  const outOfMemory = expect.toSatisfy(({ value }: EngineError) => isOutOfMemoryError(value));
  // Answers a function, since toThrow has to make the call itself to catch its error.
  const run = (regex: string, testString: string) => () => match(full, [regex, "g", testString]);
  // With the flag g the text has 200,000 matches, where the run before had a single one. The exact
  // number is expected here, while the other two cases accept whatever isOutOfMemoryError does.
  expect(run("a", text)).toThrow(expect.objectContaining({ value: -2147483648 }));
  expect(run("\\pL{1000}", text)).toThrow(outOfMemory);
  expect(run("a", "a".repeat(2_000_000))).toThrow(outOfMemory);
});

test("many patterns and texts leave the engine's memory as large as it was", () => {
  const run = (index: number) => {
    // The index changes both the pattern and the length of the text, so no run can live on what
    // the one before has left.
    match(engine, [`(?<n${index}>a{${index}})|[^b]`, "g", "é".repeat(index)]);
    // A pattern that fails to compile must give back its memory as well.
    expect(() => match(engine, [`${index}(`, "", ""])).toThrow("missing )");
  };
  expect(measureGrowth(run, { getSize: () => engine.module.memory.buffer.byteLength })).toBe(0);
});
