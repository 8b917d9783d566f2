/*
 * Puts the PCRE and PCRE2 engines through one suite of cases, so that both are held to the same
 * offsets, group names, step counts and behaviour after a failure. Each engine is opened once,
 * before its suite is set up, and the tests share it through `match`, so state that one run leaves
 * behind can show in a later one. Flags of one library alone come from a table of its own, and
 * failing runs are listed with one expected value per library.
 */
import { describe, expect, test } from "vitest";
import { openEngine as openPcre } from "../pcre/open-engine.ts";
import { openEngine as openPcre2 } from "../pcre2/open-engine.ts";
import { measureGrowth } from "./measure-growth.ts";
import { match } from "./test-runs.ts";

/** The offsets of all groups without the flag and with it; null when the pattern does not compile. */
type FlagCase = [
  flag: string,
  regex: string,
  testString: string,
  without: object | null,
  has: object,
];

/**
 * The pattern `é[b` ends at 3 when UTF-16 units are counted and at 4 in bytes of UTF-8, so this
 * text also fixes the unit of the offset.
 */
const unclosedClass = "missing terminating ] for character class - offset: 3";
const unknownFlag = "Unknown option 'Q' supplied.";

/**
 * An emoji is two UTF-16 units, so `^.$` finds nothing until P lets the dot take both: [] becomes
 * [0, 2]. The row for S expects the same offsets twice and so shows just that the letter is
 * accepted.
 */
const pcreFlags: FlagCase[] = [
  ["E", "a$", "a\n", [0, 1], []],
  ["N", "(a)", "a", [0, 1, 0, 1], [0, 1]],
  ["S", "a", "a", [0, 1], [0, 1]],
  ["P", "^.$", "\u{1f600}", [], [0, 2]],
];

/**
 * Without E the class in `[]|a` is never closed and nothing compiles; with it the class is empty
 * and the second branch finds a. With N a reference to a group that took no part matches the empty
 * text, so `(a)?\1b` finds b and leaves the group at -1.
 */
const pcre2Flags: FlagCase[] = [
  ["n", "(a)", "a", [0, 1, 0, 1], [0, 1]],
  ["C", "(?m)^", "a\n", [0, 0], [0, 0, 2, 2]],
  ["E", "[]|a", "a", null, [0, 1]],
  ["N", "(a)?\\1b", "b", [], [0, 1, -1, -1]],
  ["X", "\\u0061", "a", null, [0, 1]],
  ["r", "(*UTF)(?i)k", "\u212a", [0, 1], []],
];

// What the two have in common; beside each stands the test of what only it does.
describe.each([
  { name: "pcre", engine: await openPcre(), ownFlags: pcreFlags, contextFlag: "" },
  // With this flag a pattern is compiled in a context of its own.
  { name: "pcre2", engine: await openPcre2(), ownFlags: pcre2Flags, contextFlag: "r" },
] as const)("$name", ({ name, engine, ownFlags, contextFlag }) => {
  test("groups come with their names and places", () => {
    const run = ["(?<y>\\d{4})-(\\d\\d)", "gm", "2024-05\n2025-11"] as const;
    // `matchGroupOffsets` counts groups, not numbers: match 1 owns the entries 3 to 5, whose pairs
    // begin at index 2 * 3 = 6 of `offsets`, with 8 and 15.
    expect(match(engine, run).packedMatchResult).toMatchObject({
      offsets: new Int32Array([0, 7, 0, 4, 5, 7, 8, 15, 8, 12, 13, 15]),
      matchGroupOffsets: new Uint32Array([0, 3, 6]),
      groupNums: new Uint32Array([0, 1, 2, 0, 1, 2]),
      groupNames: [null, "y", null],
    });
  });

  test("a name finds its group among hundreds", () => {
    // The unnamed groups take the numbers 1 to 299. 300 does not fit in one byte, so a name table
    // whose group numbers were read as bytes would fail here.
    const regex = `${"()".repeat(299)}(?<last>)`;
    const { groupNames } = match(engine, [regex, "", ""]).packedMatchResult;
    expect(groupNames?.indexOf("last")).toBe(300);
  });

  // The offsets of all groups, in the order of the matches.
  test.each<[regex: string, flags: string, testString: string, offsets: number[]]>([
    ["a", "", "aaa", [0, 1]],
    ["a", "g", "bbb", []],
    ["", "", "", [0, 0]],
    ["", "g", "", [0, 0]],
    ["(a)|b", "g", "ba", [0, 1, -1, -1, 1, 2, 1, 2]],
    // Empty matches step over whole characters and line ends.
    ["x*", "g", "axb", [0, 0, 1, 2, 2, 2, 3, 3]],
    ["x*", "gu", "\u{1f600}", [0, 0, 2, 2]],
    ["x*", "g", "\u{1f600}", [0, 0, 1, 1, 2, 2]],
    ["(*CRLF)x*", "g", "\r\n", [0, 0, 2, 2]],
    // \K puts the start of a match behind characters that it took.
    ["a\\K", "g", "aab", [1, 1, 2, 2]],
    // In a lookbehind it puts the start before the place where the match was tried.
    ["(?:(\\K){0})(?<=(?1)a)b?", "g", "aab", [0, 1, -1, -1, 1, 3, -1, -1]],
    ["(?i)k", "gu", "k\u212a", [0, 1, 1, 2]],
    ["a", "g", "\0a", [1, 2]],
    ["a\0b", "g", "a", [0, 1]],
    // Starts are found many characters at a time, and not in the middle of what a failed match has passed.
    ["x", "g", `${" ".repeat(20)}x x`, [20, 21, 22, 23]],
    ["[xé]", "g", `${"Ā ".repeat(12)}é Āx`, [24, 25, 27, 28]],
    ["[a-z]+@", "g", "abc abé@ ab@", [9, 12]],
    ["(*NO_START_OPT)[a-z]+@", "g", " ab@", [1, 4]],
    ["(?:(*ACCEPT))*ab", "g", "c", [0, 0, 1, 1]],
  ])("/%s/%s over %j", (regex, flags, testString, offsets) => {
    // Each group of each match gives a start and an end, or -1 twice if it took no part: `(a)|b`
    // over `ba` gives 0, 1, -1, -1 for b and then 1, 2, 1, 2 for a. The copy is needed because
    // `toEqual` tells a typed array from a plain one.
    const { packedMatchResult } = match(engine, [regex, flags, testString]);
    expect(Array.from(packedMatchResult.offsets)).toEqual(offsets);
  });

  test.each<FlagCase>([
    ["i", "a", "A", [], [0, 1]],
    ["m", "^b", "a\nb", [], [2, 3]],
    ["s", "a.b", "a\nb", [], [0, 3]],
    ["x", "a b", "ab", [], [0, 2]],
    ["A", "b", "ab", [1, 2], []],
    ["D", "a$", "a\n", [0, 1], []],
    ["J", "(?<n>a)|(?<n>b)", "b", null, [0, 1, -1, -1, 0, 1]],
    ["U", "a+", "aa", [0, 2], [0, 1, 1, 2]],
    ["u", "\\w", "é", [], [0, 1]],
    ...ownFlags,
  ])("the flag %s changes how /%s/ reads %j", (flag, regex, testString, without, has) => {
    const run = (flags: string) => {
      try {
        return Array.from(match(engine, [regex, flags, testString]).packedMatchResult.offsets);
      } catch {
        // Keeps a pattern that does not compile apart from one that finds nothing, which gives []:
        // J turns null into a match, while i turns [] into one.
        return null;
      }
    };
    // Both runs search for all matches, so that a flag can also change their number: U splits the
    // one match [0, 2] of `a+` into [0, 1] and [1, 2].
    expect([run("g"), run(`g${flag}`)]).toEqual([without, has]);
  });

  // The last two columns hold the error value of each library. A pattern or flag that is refused
  // gives a text, while a run that breaks off during matching gives a negative number, and the two
  // libraries number the same failure differently.
  test.each([
    ["(a", "", "a", "missing ) - offset: 2", "missing closing parenthesis - offset: 2"],
    ["é[b", "g", "a", unclosedClass, unclosedClass],
    ["a", "gQ", "a", unknownFlag, unknownFlag],
    ["(a+)+$", "", `${"a".repeat(40)}b`, -8, -47],
    ["(?(R)a*(?1)|((?R))b)", "", "aaaabcde", -26, -52],
    ["\\C", "gu", "\u{1f600}", -11, -36],
    ["a", "u", "\ud800", -10, -24],
  ])("/%s/%s over %j fails", (regex, flags, testString, pcre, pcre2) => {
    const value = { pcre, pcre2 }[name];
    expect(() => match(engine, [regex, flags, testString])).toThrow(
      expect.objectContaining({ value }),
    );
    // The engine goes on as if nothing had been.
    const { offsets } = match(engine, ["a", "g", "ba"]).packedMatchResult;
    expect(offsets).toEqual(new Int32Array([1, 2]));
  });

  test("steps are counted only when asked for, and afresh in each run", () => {
    const count = (calculateSteps: boolean) =>
      match(engine, ["a+b", "g", "aaab aab"], { calculateSteps }).steps;
    const steps = count(true);
    expect(steps).toBeGreaterThan(5);
    // The order matters: a count carried over from the run before would make the last one larger
    // than `steps`. A run that does not count must answer null, not 0.
    expect([count(false), count(true), count(true)]).toEqual([null, steps, steps]);
  });

  test("a list of words that is too long to be counted over runs without a count", () => {
    const words = Array.from({ length: 4000 }, (_, index) => `w${index}`).join("|");
    const options = { calculateSteps: true };
    const { packedMatchResult, steps } = match(engine, [words, "g", "a w1"], options);
    // The count is null although it was asked for, yet the match at 2 to 4 is still found.
    expect([Array.from(packedMatchResult.offsets), steps]).toEqual([[2, 4], null]);
  });

  test("nesting up to the library's limit neither traps nor spoils the memory", () => {
    const nested = (depth: number) => `${"(".repeat(depth)}a${")".repeat(depth)}`;
    // 250 nested groups and the whole match make 251 numbers; one level more must be refused as an
    // ordinary error.
    expect(match(engine, [nested(250), "", "a"]).packedMatchResult.groupNums).toHaveLength(251);
    expect(() => match(engine, [nested(251), "", "a"])).toThrow("too deeply nested");
  });

  test("many patterns and texts leave the engine's memory as large as it was", () => {
    // The index goes into each pattern and group name, so that nothing kept from the run before
    // can be reused. The second call fails to compile, which tests that memory is also freed on
    // that path.
    const run = (index: number) => {
      const regex = `(?<n${index}>a{${index}})|[^b${index}]`;
      match(engine, [regex, `g${contextFlag}`, "a".repeat(index)]);
      expect(() => match(engine, [`${index}(`, contextFlag, ""])).toThrow("missing");
    };
    // WebAssembly memory grows by whole pages and never shrinks, so a small loss shows only after
    // many runs. Growth during the first round is not counted, since only the differences between
    // rounds are.
    expect(measureGrowth(run, { getSize: () => engine.module.memory.buffer.byteLength })).toBe(0);
  });
});
