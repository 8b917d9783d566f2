import { expect, test } from "vitest";
import { measureGrowth } from "../shared/measure-growth.ts";
import { fillMemory, match } from "../shared/test-runs.ts";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

test("groups come with their names and places", () => {
  const { packedMatchResult } = match(engine, ["(?<y>\\d{4})-(\\d\\d)", "gm", "2024-05\n2025-11"]);
  expect(packedMatchResult).toEqual({
    offsets: new Int32Array([0, 7, 0, 4, 5, 7, 8, 15, 8, 12, 13, 15]),
    matchGroupOffsets: new Uint32Array([0, 3, 6]),
    groupNums: new Uint32Array([0, 1, 2, 0, 1, 2]),
    groupNames: [null, "y", null],
  });
  expect(match(engine, ["(a)", "", "a"]).packedMatchResult).not.toHaveProperty("groupNames");
});

test("a name finds its group among hundreds", () => {
  const { groupNames } = match(engine, [`${"()".repeat(299)}(?<last>)`, "", ""]).packedMatchResult;
  expect(groupNames?.indexOf("last")).toBe(300);
});

// The offsets of all groups, in the order of the matches.
test.each<[regex: string, flags: string, testString: string, offsets: number[]]>([
  ["a", "", "aaa", [0, 1]],
  ["a", "g", "bbb", []],
  ["", "", "", [0, 0]],
  ["(a)|b", "g", "ba", [0, 1, -1, -1, 1, 2, 1, 2]],
  // Empty matches step over whole characters and line ends.
  ["x*", "g", "axb", [0, 0, 1, 2, 2, 2, 3, 3]],
  ["x*", "gu", "\u{1f600}", [0, 0, 2, 2]],
  ["x*", "g", "\u{1f600}", [0, 0, 1, 1, 2, 2]],
  ["(*CRLF)x*", "g", "\r\n", [0, 0, 2, 2]],
  // \K can put the start of a match behind its end.
  ["a\\K", "g", "aab", [1, 1, 2, 2]],
  ["(?=ab\\K)", "g", "abab", [2, 0, 4, 2]],
  ["a", "g", "\0a", [1, 2]],
  // Starts are found many characters at a time, and not in the middle of what a failed match has passed.
  ["x", "g", `${" ".repeat(20)}x x`, [20, 21, 22, 23]],
  ["[xé]", "g", `${"Ā ".repeat(12)}é Āx`, [24, 25, 27, 28]],
  ["[a-z]+@", "g", "abc abé@ ab@", [9, 12]],
  ["(*NO_START_OPT)[a-z]+@", "g", " ab@", [1, 4]],
  ["(?:(*ACCEPT))*ab", "g", "c", [0, 0, 1, 1]],
])("/%s/%s over %j", (regex, flags, testString, offsets) => {
  const { packedMatchResult } = match(engine, [regex, flags, testString]);
  expect(Array.from(packedMatchResult.offsets)).toEqual(offsets);
});

// The offsets of all groups without the flag and with it; null when the pattern does not compile.
test.each<[flag: string, regex: string, testString: string, without: object | null, has: object]>([
  ["i", "a", "A", [], [0, 1]],
  ["m", "^b", "a\nb", [], [2, 3]],
  ["s", "a.b", "a\nb", [], [0, 3]],
  ["x", "a b", "ab", [], [0, 2]],
  ["A", "b", "ab", [1, 2], []],
  ["D", "a$", "a\n", [0, 1], []],
  ["E", "a$", "a\n", [0, 1], []],
  ["J", "(?<n>a)|(?<n>b)", "b", null, [0, 1, -1, -1, 0, 1]],
  ["N", "(a)", "a", [0, 1, 0, 1], [0, 1]],
  ["S", "a", "a", [0, 1], [0, 1]],
  ["U", "a+", "aa", [0, 2], [0, 1, 1, 2]],
  ["u", "\\w", "é", [], [0, 1]],
  ["P", "^.$", "\u{1f600}", [], [0, 2]],
])("the flag %s changes how /%s/ reads %j", (flag, regex, testString, without, has) => {
  const run = (flags: string) => {
    try {
      return Array.from(match(engine, [regex, flags, testString]).packedMatchResult.offsets);
    } catch {
      return null;
    }
  };
  expect([run("g"), run(`g${flag}`)]).toEqual([without, has]);
});

test.each([
  ["(a", "", "missing ) - offset: 2", "a"],
  ["a", "gQ", "Unknown option 'Q' supplied.", "a"],
  ["(a+)+$", "", -8, `${"a".repeat(40)}b`],
  ["(?(R)a*(?1)|((?R))b)", "", -26, "aaaabcde"],
  ["\\C", "gu", -11, "\u{1f600}"],
  ["a", "u", -10, "\ud800"],
])("/%s/%s fails with %s", (regex, flags, value, testString) => {
  expect(() => match(engine, [regex, flags, testString])).toThrow(
    expect.objectContaining({ value }),
  );
  // The engine goes on as if nothing had been.
  expect(match(engine, ["a", "g", "ba"]).packedMatchResult.offsets).toEqual(new Int32Array([1, 2]));
});

test("steps are counted only when asked for, and afresh in each run", () => {
  const count = (calculateSteps: boolean) =>
    match(engine, ["a+b", "g", "aaab aab"], { calculateSteps }).steps;
  const steps = count(true);
  expect(steps).toBeGreaterThan(5);
  expect([count(false), count(true), count(true)]).toEqual([null, steps, steps]);
});

test("a list of words that is too long to be counted over runs without a count", () => {
  const words = Array.from({ length: 4000 }, (_, index) => `w${index}`).join("|");
  const { packedMatchResult, steps } = match(engine, [words, "g", "a w1"], {
    calculateSteps: true,
  });
  expect([Array.from(packedMatchResult.offsets), steps]).toEqual([[2, 4], null]);
});

test("a match that nests too deeply is given up", () => {
  expect(() => match(engine, ["(?:a|b)*", "", "ab".repeat(600_000)])).toThrow("-21");
});

test("matches that do not fit in the memory are an error", async () => {
  const full = await openEngine();
  const text = "a".repeat(200_000);
  match(full, ["a", "", text]);
  fillMemory(full.module);
  expect(() => match(full, ["a", "g", text])).toThrow("-2147483648");
});

test("many patterns and texts leave the engine's memory as large as it was", () => {
  const run = (index: number) => {
    match(engine, [`(?<n${index}>a{${index}})|[^b]`, "g", "a".repeat(index)]);
    expect(() => match(engine, [`${index}(`, "", ""])).toThrow("missing )");
  };
  expect(measureGrowth(run, { getSize: () => engine.module.memory.buffer.byteLength })).toBe(0);
});
