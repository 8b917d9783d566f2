/*
 * Runs patterns through the .NET engine and compares matches, replacements, error messages and
 * memory use with fixed values. The tests share one engine, opened before the first of them, so a
 * call that throws must leave it usable for the next. `match` and `replace` fill in the settings
 * that most cases have in common.
 */
import { expect, test } from "vitest";
import type { MatchPayload } from "../engine.ts";
import { MatchResult } from "../match-result.ts";
import { measureGrowth } from "../shared/measure-growth.ts";
import { openEngine } from "./open-engine.ts";
import { unescapeReplacement } from "./substitute.ts";

const engine = await openEngine();

const match = (regex: string, flags: string, testString: string, delimiter = '"""') =>
  engine.match(
    { regex, flags, testString, delimiter },
    { flavor: "dotnet", isDebugging: false, calculateSteps: false },
  ).packedMatchResult;

test("lists the groups of each match, and a group's captures one by one", () => {
  const text = "é😀aab b";
  // The emoji takes two UTF-16 units, so the first match starts at 3. Entries 0 to 3 belong to
  // that match, entries 4 to 6 to the second, where `x` captured nothing and has -1 for both ends.
  const result = match("(?<x>a)*(b)", "g", text);
  expect(result).toEqual({
    offsets: Int32Array.of(3, 6, 5, 6, 3, 4, 4, 5, 7, 8, 7, 8, -1, -1),
    matchGroupOffsets: Uint32Array.of(0, 4, 7),
    groupNums: Uint32Array.of(0, 1, 2, 2, 0, 1, 2),
    captureNums: Int32Array.of(-1, -1, 0, 1, -1, -1, -1),
    // The library numbers groups with names after all others.
    groupNames: [undefined, undefined, "x"],
  });
  expect(new MatchResult(result, text).getMatch(0)[2]).toMatchObject({
    groupName: "x",
    captureNum: 0,
  });
});

// A group's positions follow those of its match. In the last row `o` captures 0–1 and 1–2, then
// the single `b` takes the later one away, which leaves 0, 1.
test.each<[regex: string, flags: string, text: string, positions: number[]]>([
  ["a", "", "aaa", [0, 1]],
  ["x", "g", "aaa", []],
  ["a", "gR", "aa", [1, 2, 0, 1]],
  ["a|ab", "gN", "ab ab", [0, 1, 3, 4]],
  // Without backtracking, the first end that it finds for a match must be the right one, too.
  ["a?b", "gN", "ac b b", [3, 4, 5, 6]],
  ["<.*?/?>", "gN", "<a/b> <c>", [0, 5, 6, 9]],
  ["(?:x|a.*?b?)c", "gN", "a c c", [0, 3]],
  ["^(b) $", "gmnx", "b\nb", [0, 1, 2, 3]],
  ["a.", "gs", "a\n", [0, 2]],
  // Kelvin sign and dotted capital I.
  ["[ik]", "gi", "\u212a\u0130\u0131Iß", [0, 1, 1, 2, 3, 4]],
  ["(σ)\\1", "gi", "σΣ", [0, 2, 0, 1]],
  ["(?<o>a)+(?<-o>b)+", "g", "aab", [0, 3, 0, 1]],
])("runs %j with the flags %j over %j", (regex, flags, text, positions) => {
  expect([...match(regex, flags, text).offsets]).toEqual(positions);
});

test("a doubled double quote is one only in a verbatim string", () => {
  // Read as one quote, the pattern matches twice, with two offsets each; read as two quotes, it
  // matches once.
  expect(match('""', "g", '""', '"').offsets).toHaveLength(4);
  expect(match('""', "g", '""', '"""').offsets).toHaveLength(2);
});

test.each([
  ["(a", "g", "Invalid pattern '(a' at offset 2. Not enough )'s."],
  ["a", "gq", "Unknown flag 'q'"],
  [
    "(?:a{1000}){1000}",
    "N",
    "The specified pattern with RegexOptions.NonBacktracking could result",
  ],
])("says what is wrong with %j and the flags %j", (regex, flags, message) => {
  // `toThrow` looks for a part of the message, so an expected text may stop early.
  expect(() => match(regex, flags, "")).toThrow(message);
});

/**
 * The payload comes after the defaults, so a case names only what differs.
 */
const replace = (payload: Partial<MatchPayload>, substString: string, extractionMode = false) =>
  engine.substitute(
    { regex: "b(.)", flags: "g", testString: "abc bd", delimiter: '"""', ...payload, substString },
    { flavor: "dotnet", extractionMode },
  );

test("replaces and extracts", () => {
  expect(replace({}, "<$1>$$")).toEqual({ result: "a<c>$ <d>$", replacements: 2 });
  // `$_` inserts the whole input, here in place of the first `bc` alone.
  expect(replace({ flags: "" }, "$_")).toEqual({ result: "aabc bd bd", replacements: 1 });
  expect(replace({ testString: "x" }, "$1")).toEqual({ result: "x", replacements: 0 });
  // Long enough for the runtime's own way to hand over a text.
  const marked = `\ufeff${"x".repeat(100)}`;
  // The leading byte order mark must survive, though text decoders often drop it.
  expect(replace({ testString: marked }, "$1").result).toBe(marked);
  expect(replace({ regex: "a?b", flags: "gN", testString: "ac b b" }, "-")).toEqual({
    result: "ac - -",
    replacements: 2,
  });
  // Extraction leaves out the text between matches.
  expect(replace({}, "<$1>", true)).toEqual({ result: "<c><d>", replacements: 2 });
  expect(replace({ flags: "" }, "$1", true)).toEqual({ result: "c", replacements: 1 });
});

test.each([
  [String.raw`\0\a\b\f\n\r\t\v`, "\0\u0007\b\f\n\r\t\v"],
  [String.raw`\\t\$1\q\U`, String.raw`\t$1qU`],
  [String.raw`\x41g\x00e9\x00e90\u00E9`, "Agéé0é"],
  ["\\u00e\\xg\\", "\\u00e\\xg\\"],
  ["\\\n\\😀", "\n😀"],
])("reads the escapes of %j", (text, expected) => {
  expect(unescapeReplacement(text)).toBe(expected);
});

test("a result that does not fit into the memory is an error, after which the next run works", () => {
  // A thousand matches with a million characters each would need a billion characters.
  const growing = () =>
    replace({ regex: "b", testString: "b".repeat(1000) }, "c".repeat(1_000_000));
  expect(growing).toThrow("OutOfMemoryException");
  expect(match("(a)", "g", "a").offsets).toHaveLength(4);
}, 60_000);

test("many runs leave the memory as large as it was", () => {
  // Kept by the loader for tools.
  const { getDotnetRuntime } = globalThis as unknown as {
    getDotnetRuntime(id: number): { localHeapViewU8(): Uint8Array };
  };
  // The index alters the patterns, and the unclosed group covers the path that throws.
  const run = (index: number) => {
    match(`(?<n${index}>a)|b`, "g", "a".repeat(1000 + index));
    replace({ regex: `a{${index}}`, testString: "a".repeat(2000) }, "$0");
    expect(() => match(`(${index}`, "g", "")).toThrow();
  };
  // Asks for a new view each time, since growing WebAssembly memory detaches earlier ones.
  const getSize = () => getDotnetRuntime(0).localHeapViewU8().length;
  expect(measureGrowth(run, { getSize, runs: 200 })).toBe(0);
});
