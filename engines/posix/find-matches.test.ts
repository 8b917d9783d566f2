import type { RegexFlavor } from "@sievelab/regex-parser";
import type { EngineError } from "@sievelab/worker-client";
import { expect, test } from "vitest";
import type { Engine } from "../engine.ts";
import { isOutOfMemoryError } from "../engine-error-codes.ts";
import { measureGrowth } from "../shared/measure-growth.ts";
import { fillMemory, match as run } from "../shared/test-runs.ts";
import { findMatches } from "./find-matches.ts";
import { openEngine } from "./open-engine.ts";
import { createPosixEngine } from "./posix-engine.ts";

const engine = await openEngine();

const match = (
  engine: Pick<Engine, "match">,
  request: Parameters<typeof run>[1],
  flavor: RegexFlavor = "posix_ere",
) => run(engine, request, { flavor }).packedMatchResult;

test("groups come with their places in bytes and in UTF-16", () => {
  expect(match(engine, ["(é)(.)|(b)", "g", "aé\u{1f600}b"])).toEqual({
    offsets: new Int32Array([1, 7, 1, 3, 3, 7, -1, -1, 7, 8, -1, -1, -1, -1, 7, 8]),
    utf16Offsets: new Int32Array([1, 4, 1, 2, 2, 4, -1, -1, 4, 5, -1, -1, -1, -1, 4, 5]),
    matchGroupOffsets: new Uint32Array([0, 4, 8]),
    groupNums: new Uint32Array([0, 1, 2, 3, 0, 1, 2, 3]),
    groupNames: [null, null, null, null],
  });
});

const matchedTexts = (flavor: RegexFlavor, regex: string, flags: string, testString: string) => {
  const { utf16Offsets = [] } = match(engine, [regex, flags, testString], flavor);
  return Array.from({ length: utf16Offsets.length / 2 }, (_, index) =>
    testString.slice(utf16Offsets[2 * index], utf16Offsets[2 * index + 1]),
  );
};

// The texts of all groups, in the order of the matches.
test.each<[regex: string, flags: string, testString: string, texts: string[]]>([
  // The longest match counts, not the first alternative.
  ["a|ab|abc", "", "xabcx", ["abc"]],
  ["a", "", "aa", ["a"]],
  // Each part takes all that it can, in a group or not, and a repetition needs no round that takes nothing.
  ["([a-z]+) *= *(.*)", "", "a = b", ["a = b", "a", "b"]],
  ["(a|ab)(c|bcd)(d*)", "", "abcd", ["abcd", "a", "bcd", ""]],
  ["x([ab]*)*", "", "xab", ["xab", "ab"]],
  ["(a*)+", "", "b", ["", ""]],
  // No other way is tried behind one to the end of the text.
  ["(.*)(.*)(.*)(.*)", "", "a".repeat(500), ["a".repeat(500), "a".repeat(500), "", "", ""]],
  // As in sed, no empty match follows another match at once.
  ["a*", "g", "baac", ["", "aa", ""]],
  ["^b$", "g", "a\nb\nc", []],
  ["^b$", "gm", "a\nb\nc", ["b"]],
  ["a.b", "g", "a\nb", []],
  ["a.b", "gs", "a\nb", ["a\nb"]],
  ["straße", "gi", "STRAßE", ["STRAßE"]],
  ["[а-я]+", "gi", "ДА нет", ["ДА", "нет"]],
  ["[a-z]+", "g", "aBc", ["a", "c"]],
  ["[[:alpha:]]+", "g", "né 12 Ωω", ["né", "Ωω"]],
  ["[[:Uppercase Letter:][:nd:]]+", "g", "aÉ٣b", ["É٣"]],
  ["\\p{Lu}\\w*", "g", "die Straße", ["Straße"]],
  ["[[:<:]]é", "g", "é aé", ["é"]],
  ["\\X", "g", "e\u0301e", ["e\u0301", "e"]],
  // Characters by their names, and all that differ from one in accents and case alone.
  ["[[.space.][.tilde.]]+", "g", "a ~b", [" ~"]],
  ["[[.greek small letter alpha.]]", "g", "aα", ["α"]],
  ["\\N{CJK UNIFIED IDEOGRAPH-4E2D}|\\N{HANGUL SYLLABLE GAG}", "g", "中각", ["中", "각"]],
  ["[[=o=]]+", "g", "xoÖøÓp", ["oÖøÓ"]],
  ["a\0b", "g", "a\0b", ["a\0b"]],
])("ERE /%s/%s over %j", (regex, flags, testString, texts) => {
  expect(matchedTexts("posix_ere", regex, flags, testString)).toEqual(texts);
});

test.each<[regex: string, flags: string, testString: string, texts: string[]]>([
  ["\\(a\\)\\1", "g", "xaa", ["aa", "a"]],
  ["a\\{2,3\\}", "g", "aaaa", ["aaa"]],
  ["(a+|b)?", "g", "(a+|b)?", ["(a+|b)?"]],
  ["*a", "g", "*a", ["*a"]],
  ["a.b", "g", "a\nb", []],
  // The flag s is about the dot alone.
  ["a.b+", "gs", "a\nb a\nb+", ["a\nb+"]],
])("BRE /%s/%s over %j", (regex, flags, testString, texts) => {
  expect(matchedTexts("posix_bre", regex, flags, testString)).toEqual(texts);
});

test.each<[regex: string, flags: string, value: string, testString?: string]>([
  ["(a", "", expect.stringMatching(/^Unmatched marking parenthesis/)],
  ["é[[.nothing.]]", "", expect.stringMatching(/^Invalid collation character.*'é\[\[/)],
  ["(".repeat(500), "", expect.stringMatching(/^Exceeded nested brace limit/)],
  ["a", "gimsx", "Unsupported POSIX flag 'x'"],
  ["(a*)*b", "", "POSIX_ERROR_COMPLEXITY", `${"a".repeat(50)}c`],
])("/%.20s/%s fails with %s", (regex, flags, value, testString = "a") => {
  expect(() => match(engine, [regex, flags, testString])).toThrow(
    expect.objectContaining({ value }),
  );
  // The engine goes on as if nothing had been.
  expect(match(engine, ["a", "g", "ba"]).offsets).toEqual(new Int32Array([1, 2]));
});

test("other flavours have other engines", () => {
  expect(() => match(engine, ["a", "", "a"], "java")).toThrow(
    "Flavor 'java' does not use the POSIX engine",
  );
});

test("matches, patterns and texts that do not fit in the memory are errors", async () => {
  // By itself an engine without memory would be renewed after the first of them.
  const state = createPosixEngine((await openEngine()).module);
  const full: Pick<Engine, "match"> = { match: (...run) => findMatches(state, ...run) };
  const text = "a".repeat(200_000);
  match(full, ["a", "", text]);
  fillMemory(state.module);
  const run = (regex: string, testString: string) => () => match(full, [regex, "g", testString]);
  const outOfMemory = expect.toSatisfy(({ value }: EngineError) => isOutOfMemoryError(value));
  expect(run("a", text)).toThrow(expect.objectContaining({ value: -2147483648 }));
  expect(run("a".repeat(200_000), text)).toThrow(outOfMemory);
  expect(run("a", "a".repeat(500_000))).toThrow(outOfMemory);
});

test("many patterns and texts leave the engine's memory as large as it was", () => {
  const run = (index: number) => {
    match(engine, [`(a{${index}})|[^b]`, "g", "é".repeat(index)]);
    expect(() => match(engine, [`${index}(`, "", ""])).toThrow("Unmatched marking parenthesis");
  };
  expect(measureGrowth(run, { getSize: () => engine.module.memory.buffer.byteLength })).toBe(0);
});
