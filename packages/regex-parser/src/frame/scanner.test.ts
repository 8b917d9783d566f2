/*
 * Exercises the scanner's reading methods on short texts, with and without reading by code point.
 * Most cases check two things: the text that a call returns and where it leaves the position. A
 * read that fails gives undefined or false and must not move the scanner, so that a caller can try
 * something else at the same place.
 */
import { describe, expect, it } from "vitest";
import { type EatUntilOptions, RegexScanner, readCodePointAt } from "./scanner.ts";

const clef = "\u{1d11e}";

describe("readCodePointAt", () => {
  it.each([
    ["a pair", `${clef}b`, 0, clef, 1],
    ["the middle of a pair gives what follows it", `${clef}b`, 1, "b", 2],
    ["a lone high surrogate at the end", "a\ud834", 1, "\ud834", 1],
    ["a lone low surrogate at the start", "\udd1eb", 0, "\udd1e", 0],
    ["past the end", "ab", 5, "", 5],
  ])("%s", (_, text, index, ch, idx) => {
    // The returned idx is that of the last code unit read, not of the next one: a pair at 0 gives
    // 1, and a lone surrogate at 1 gives 1.
    expect(readCodePointAt(text, index)).toEqual({ ch, idx });
  });
});

describe("RegexScanner", () => {
  it("counts an astral character once by code point and twice by code unit", () => {
    const byCodePoint = new RegexScanner(clef + clef, true);
    expect(byCodePoint.eatWhile(() => true, 0, 1)).toBe(clef);
    expect(byCodePoint.next()).toBe(clef);
    expect(byCodePoint.next()).toBeUndefined();
    // Here the minimum of 2 is met by a single clef, because its two surrogates count separately.
    expect(new RegexScanner(clef).eatWhile(() => true, 2)).toBe(clef);
  });

  it("stays where it is when too little can be read", () => {
    const scanner = new RegexScanner("0123");
    expect(scanner.eatNumbers(1, 3, true)).toBeUndefined();
    expect(scanner.eatHex(5)).toBeUndefined();
    expect(scanner.eatChar("1")).toBeUndefined();
    expect(scanner.matchString("")).toBe(false);
    // All the failed calls above share one scanner, so this one check covers them together. It has
    // to come before the last call, which succeeds and moves on.
    expect(scanner.position).toBe(0);
    expect(scanner.eatNumbers(1, 1, true)).toBe("0");
  });

  it("takes the first of several texts, not the longest", () => {
    const scanner = new RegexScanner("(?<n>");
    expect(scanner.matchOneOf(["(?", "(?<"])).toBe(true);
    expect(scanner.position).toBe(2);
  });

  it("refuses patterns that could match elsewhere", () => {
    // The text does hold a "b", but at index 1: a sticky pattern simply fails at position 0, while
    // a pattern without the sticky flag is an error whatever the text.
    expect(() => new RegexScanner("ab").match(/b/)).toThrow("Non-sticky regex pattern found");
    expect(new RegexScanner("ab").match(/b/y)).toBeUndefined();
  });

  // The last row ends before a letter outside the basic plane, which the "unicode" row accepts.
  it.each([
    ["ascii", "é1", undefined],
    ["ascii", "a_1é", "a_1"],
    ["unicode", `é1\u{1d49c}-`, "é1\u{1d49c}"],
    ["bmp-unicode", `é\u200d1\u{1d49c}`, "é\u200d1"],
  ] as const)("reads names in mode %s from %s", (mode, text, name) => {
    expect(new RegexScanner(text, true, mode).eatIdentifierWord()).toBe(name);
  });

  // In the second row the first backslash escapes the second, so the parenthesis after them is a
  // real terminator.
  it.each<[string, string, EatUntilOptions, string]>([
    ["an escaped terminator is passed over", "ab\\)c)d", {}, "ab\\)c)"],
    ["an escaped escape hides nothing", "ab\\\\)c", {}, "ab\\\\)"],
    ["without escapes the first terminator ends it", "ab\\)c)", { escape: null }, "ab\\)"],
    ["an escaped terminator can end it", "a\\)b)", { allowEscapedTerminator: true }, "a\\)"],
    ["the terminator can stay unread", "ab)", { includeTerminator: false }, "ab"],
    ["a refused character ends it", "ab c)", { pred: (ch) => ch !== " " }, "ab"],
    ["a last lone backslash stays unread", "ab\\", {}, "ab"],
    ["a last escaped backslash is read", "ab\\\\", {}, "ab\\\\"],
  ])("eatUntil: %s", (_, text, options, read) => {
    const scanner = new RegexScanner(text);
    expect(scanner.eatUntil(")", options)).toBe(read);
    // The scanner starts at 0, so this also proves that an excluded terminator or a lone backslash
    // is left unread.
    expect(scanner.position).toBe(read.length);
  });
});
