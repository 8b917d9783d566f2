/*
 * Tests escape, quoting and plain-text tokenizers in a small grammar built for the purpose instead
 * of a full flavour. The helper puts the tokenizers under test ahead of a fixed set of fallbacks,
 * so a form that they decline still becomes tokens, and the expected lists show which tokenizer
 * took it. The large table compares text, character code and error; the later tests pick single
 * fields that depend on flags, flavour or delimiter.
 */
import { describe, expect, test } from "vitest";
import { textEscapes } from "../../frame/character-tables.ts";
import { ParserErrorCode as Code } from "../../frame/error-codes.ts";
import type { RegexFlavor } from "../../frame/flavors.ts";
import type { ParserOptions } from "../../frame/state.ts";
import type { TokenizerDefinition } from "../../frame/templates.ts";
import type { Token } from "../../frame/tokens.ts";
import { parseWith } from "../../test-parser.ts";
import { charClassCloseTokenizer, charClassOpenTokenizer } from "../character-classes/index.ts";
import { quantifierTokenizer } from "../quantifiers.ts";
import {
  controlEscapeTokenizer,
  createCheckedEscapedLiteralToken,
  createControlEscapeToken,
  createUnicodeEscapeToken,
  doubledQuoteTokenizer,
  escapedLiteralTokenizer,
  hexEscapeTokenizer,
  octalEscapeTokenizer,
  plainTextTokenizer,
  quotedLiteralTokenizer,
  textEscapeTokenizer,
  trailingBackslashTokenizer,
  unescapedDelimiterTokenizer,
  unicodeEscapeTokenizer,
} from "./index.ts";

/**
 * Parses the source with the given tokenizers first and the general ones behind them. The order
 * matters: the escaped literal takes a backslash with whatever character follows, so a specific
 * escape placed after it would never get its turn, and plain text comes last because it takes what
 * is left.
 */
function parse(
  tokenizers: readonly TokenizerDefinition[],
  source: string,
  options?: Partial<ParserOptions>,
): Token[] {
  const grammar = {
    tokenizers: [
      ...tokenizers,
      charClassOpenTokenizer(),
      charClassCloseTokenizer(),
      escapedLiteralTokenizer(),
      trailingBackslashTokenizer(),
      unescapedDelimiterTokenizer({ allowInCharClass: true }),
      plainTextTokenizer(),
    ],
  };
  // The first token stands for no text of the source, so it is dropped and the results start at
  // the first character.
  return parseWith(grammar, source, options).tokens.slice(1);
}

/** A token's text with the character that it stands for and its error. */
function show(token: Token): unknown[] {
  // Tokens such as the brackets of a class carry no character code and show undefined.
  const charCode = "charCode" in token ? token.charCode : undefined;
  return token.error ? [token.string, charCode, token.error] : [token.string, charCode];
}

const A = 65;
const backslash = 92;

// Where a tokenizer declines, the fallbacks show through. "\x4" lacks a second digit, so it splits
// into the escaped literal "\x" with the code of "x", 120, and a plain "4". "\477" is read as
// "\47", which is 4 × 8 + 7 = 39, and a plain "7". "\b" outside a class likewise falls back to the
// letter's code, 98, and is a backspace, 8, only between brackets.
test.each<[string, TokenizerDefinition, string, unknown[][]]>([
  ["hex, two digits", hexEscapeTokenizer(), "\\x41", [["\\x41", A]]],
  [
    "hex, too few digits",
    hexEscapeTokenizer(),
    "\\x4",
    [
      ["\\x", 120],
      ["4", 52],
    ],
  ],
  [
    "hex, no digits needed",
    hexEscapeTokenizer({ minLength: 0 }),
    "\\xg",
    [
      ["\\x", undefined, Code.ESCAPE_HEX_VALUE_MISSING],
      ["g", 103],
    ],
  ],
  [
    "hex in braces",
    hexEscapeTokenizer({ supportsBraceSyntax: true }),
    "\\x{41}\\x{}\\x{110000}\\x{41",
    [
      ["\\x{41}", A],
      ["\\x{}", undefined, Code.ESCAPE_HEX_VALUE_MISSING],
      ["\\x{110000}", undefined, Code.ESCAPE_HEX_VALUE_TOO_LARGE],
      ["\\x{41", undefined, Code.ESCAPE_CLOSING_BRACE_MISSING],
    ],
  ],
  [
    "hex in braces, incomplete ones ignored",
    hexEscapeTokenizer({ supportsBraceSyntax: true, incompleteBehavior: "ignore" }),
    "\\x{}",
    [
      ["\\x", 120],
      ["{", 123],
      ["}", 125],
    ],
  ],
  [
    "octal",
    octalEscapeTokenizer(),
    "\\101\\477",
    [
      ["\\101", A],
      ["\\47", 39],
      ["7", 55],
    ],
  ],
  [
    "octal, zero in front and no zero character",
    octalEscapeTokenizer({ requireLeadingZero: true }),
    "\\0101\\0",
    [
      ["\\0101", A],
      ["\\0", undefined, Code.TOKEN_SYNTAX_UNSUPPORTED],
    ],
  ],
  [
    "octal, two digits or the zero character",
    octalEscapeTokenizer({ minLength: 2, supportsBinaryZero: true }),
    "\\0a\\1a",
    [
      ["\\0", 0],
      ["a", 97],
      ["\\1", 49],
      ["a", 97],
    ],
  ],
  [
    "unicode",
    unicodeEscapeTokenizer({ supportsBraceSyntax: true, supportsExtendedSyntax: true }),
    "\\u0041\\U0001F600\\u{41}\\u{}\\u12\\u{41",
    [
      ["\\u0041", A],
      ["\\U0001F600", 0x1f600],
      ["\\u{41}", A],
      ["\\u{}", undefined, Code.ESCAPE_CODE_POINT_MISSING],
      ["\\u", 117],
      ["1", 49],
      ["2", 50],
      ["\\u{41", A, Code.ESCAPE_CLOSING_BRACE_MISSING],
    ],
  ],
  [
    "control",
    controlEscapeTokenizer(),
    "\\cA\\ca\\c?\\cé\\c\n\\c",
    [
      ["\\cA", 1],
      ["\\ca", 1],
      ["\\c?", 127],
      ["\\cé", undefined, Code.ESCAPE_CONTROL_CHARACTER_INVALID],
      ["\\c", undefined, Code.ESCAPE_CONTROL_CHARACTER_INVALID],
      ["\n", 10],
      ["\\c", undefined, Code.ESCAPE_CONTROL_CHARACTER_INVALID],
    ],
  ],
  [
    "control by the code point",
    controlEscapeTokenizer({
      incompleteBehavior: "ignore",
      // The code of "a" is 97, and 97 modulo 32 is 1. The lone "\c" is ignored by this tokenizer
      // and so ends up as an escaped "c", 99.
      tokenFn: (context) =>
        createControlEscapeToken(context, { calculation: "code-point-modulo-32" }),
    }),
    "\\ca\\c",
    [
      ["\\ca", 1],
      ["\\c", 99],
    ],
  ],
  [
    "a backspace is one inside a class only",
    textEscapeTokenizer(textEscapes.pcre),
    "\\n\\b[\\b]",
    [
      ["\\n", 10],
      ["\\b", 98],
      ["[", undefined],
      ["\\b", 8],
      ["]", undefined],
    ],
  ],
  [
    "escaped literals that need no escape",
    escapedLiteralTokenizer({ tokenFn: createCheckedEscapedLiteralToken }),
    '\\.\\ \\`\\\\\\"\\_\\q\\',
    [
      ["\\.", 46],
      ["\\ ", 32],
      ["\\`", 96],
      ["\\\\", backslash],
      ['\\"', 34, Code.ESCAPE_UNRECOGNIZED],
      ["\\_", 95, Code.ESCAPE_UNRECOGNIZED],
      ["\\q", 113, Code.ESCAPE_UNRECOGNIZED],
      ["\\", undefined, Code.ESCAPE_TRAILING_BACKSLASH],
    ],
  ],
])("%s", (_name, tokenizer, source, expected) => {
  // Comparing the whole list also checks where the source is split, not just the values.
  expect(parse([tokenizer], source).map(show)).toEqual(expected);
});

// The six tokens are "a", "/", "\/", "[", "/" and "]". The escaped slash is taken with its
// backslash before the delimiter is looked for, and the one in the class is left to plain text.
test("the delimiter is an error unless a backslash or a class holds it", () => {
  const errors = parse([], "a/\\/[/]").map(({ error }) => error);
  expect(errors).toEqual([undefined, Code.TOKEN_DELIMITER_UNESCAPED, ...Array(4).fill(undefined)]);
});

// The tokenizer is the same in every row; the flavour in the options alone decides whether a value
// past 10FFFF is refused.
test.each<[RegexFlavor, string, Code | undefined]>([
  ["golang", "\\x{10FFFF}", undefined],
  ["golang", "\\x{110000}", Code.ESCAPE_HEX_VALUE_TOO_LARGE],
  ["posix_ere", "\\x{110000}", undefined],
])("the greatest hex value of %s: %s", (flavor, source, error) => {
  const [token] = parse([hexEscapeTokenizer({ supportsBraceSyntax: true })], source, { flavor });
  expect(token?.error).toBe(error);
});

// D800 is the first of the surrogates; the same text passes without an error when the option is
// not given.
test("surrogate values are refused where the flavour says so", () => {
  const tokenizer = unicodeEscapeTokenizer({
    tokenFn: (context) => createUnicodeEscapeToken(context, { allowSurrogateValues: false }),
  });
  expect(parse([tokenizer], "\\ud800")[0]?.error).toBe(Code.ESCAPE_HEX_SURROGATE_NOT_ALLOWED);
  expect(parse([unicodeEscapeTokenizer()], "\\ud800")[0]?.error).toBeUndefined();
});

test("two double quotes are one where the double quote is the delimiter", () => {
  const tokenizers = [doubledQuoteTokenizer()];
  expect(parse(tokenizers, 'a""', { delimiter: '"' }).map(show)).toEqual([
    ["a", 97],
    ['""', 34],
  ]);
  // With the default delimiter the doubled-quote tokenizer is skipped, so "a" and the two quotes
  // are three tokens.
  expect(parse(tokenizers, 'a""')).toHaveLength(3);
});

// An ignored token must not come between a quantifier and its target: the star reaches back over
// the space and the vertical tab to the letter. The skipped place in the list is the "[".
test("extended mode ignores whitespace outside classes", () => {
  const [letter, space, verticalTab, star, , inClass] = parse([quantifierTokenizer()], "a \v*[ ]", {
    flags: "x",
  });
  expect(space).toMatchObject({ ignoreToken: true, matchLength: 0 });
  expect(verticalTab).toMatchObject({ ignoreToken: true });
  expect(star).toMatchObject({ error: undefined, quantifiedToken: letter });
  expect(inClass).toMatchObject({ ignoreToken: false });
  // The .NET flavour does not count the vertical tab as ignorable whitespace.
  const [kept] = parse([], "\v", { flags: "x", flavor: "dotnet" });
  expect(kept).toMatchObject({ ignoreToken: false });
  const [a, , quantifier] = parse([quantifierTokenizer()], "a *", { flags: "x" });
  expect(quantifier).toMatchObject({ quantifiedToken: a });
});

// The character code is that of the first half, D83D, even when the token covers the whole
// character.
test("an astral character is one token by code point and two halves by code unit", () => {
  expect(parse([], "😀", { flags: "u" })).toMatchObject([
    { string: "😀", codePoint: 0x1f600, charCode: 0xd83d, isSplitSurrogate: false },
  ]);
  expect(parse([], "😀")).toMatchObject([{ isSplitSurrogate: true }, { isSplitSurrogate: true }]);
});

describe("quoted literals", () => {
  const tokenizers = [quotedLiteralTokenizer(), quantifierTokenizer()];

  test("are one token up to the first end, which no backslash hides", () => {
    // The source holds two backslashes before the "E". The first is content and the second begins
    // the end mark, so the content is three characters long.
    const [quoted, b] = parse(tokenizers, "\\Qa.\\\\Eb");
    expect(quoted).toMatchObject({
      kind: "quoted-literals",
      content: "a.\\",
      startCodePoint: 97,
      endCodePoint: backslash,
      lastCharacter: "\\",
      matchLength: 3,
    });
    expect(b).toMatchObject({ string: "b" });
  });

  // An unclosed quote runs to the end of the pattern, so "\Qab" is valid, and "\Q" alone is as
  // empty as "\Q\E". The last flavour accepts even the empty quote.
  test("report missing content, but no missing end", () => {
    const errorOf = (source: string, flavor: RegexFlavor = "pcre2") =>
      parse(tokenizers, source, { flavor })[0]?.error;
    expect(errorOf("\\Q\\E")).toBe(Code.QUOTE_EMPTY);
    expect(errorOf("\\Q")).toBe(Code.QUOTE_EMPTY);
    expect(errorOf("\\Q\\E", "posix_ere")).toBeUndefined();
    expect(errorOf("\\Qab")).toBeUndefined();
  });

  test("repeat their last character only", () => {
    // The "+" applies to "c" alone, so "a", "b" and one "c" make the minimum of 3.
    expect(parse(tokenizers, "\\Qabc\\E+")[0]).toMatchObject({
      minMatchLength: 3,
      maxMatchLength: Number.POSITIVE_INFINITY,
    });
    // Lengths are in code units: 1 for "a" and twice 2 for the repeated astral character make 5.
    expect(parse(tokenizers, "\\Qa😀\\E{2}", { flags: "u" })[0]).toMatchObject({ matchLength: 5 });
  });

  // The container is ignored and merely holds the character tokens, so the quantifier binds to the
  // last of them. Positions are offsets in the source, past the two characters of "\Q", and the
  // astral character spans two units, 3 to 5.
  test("split into one token per character on demand", () => {
    const options = { decomposeQuotedLiterals: true, flags: "u" };
    const [container, a, face, plus] = parse(tokenizers, "\\Qa😀\\E+", options);
    expect(container).toMatchObject({
      kind: "decomposed-quoted-literal",
      ignoreToken: true,
      children: [a, face],
    });
    expect(a).toMatchObject({ string: "a", position: { start: 2, end: 3 } });
    expect(face).toMatchObject({ string: "😀", position: { start: 3, end: 5 }, quantifier: plus });
    expect(plus).toMatchObject({ quantifiedToken: face });
  });
});
