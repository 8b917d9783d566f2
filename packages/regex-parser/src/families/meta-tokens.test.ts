/*
 * Checks the tokens made for dots, shorthands, anchors and word boundaries, using a small grammar
 * put together for the purpose. The grammar is the same in each test; the flavour and flags handed
 * to the parser are what change a token's meaning. Most tests read one token and compare part of
 * its fields, and the last two look at the whole token list.
 */
import { expect, test } from "vitest";
import {
  anchors,
  classDisallowedEscapes,
  shorthands,
  wordBoundaries,
} from "../frame/character-tables.ts";
import type { ParserOptions } from "../frame/state.ts";
import type { Token } from "../frame/tokens.ts";
import { parseWith } from "../test-parser.ts";
import { charClassCloseTokenizer, charClassOpenTokenizer } from "./character-classes/index.ts";
import { escapedLiteralTokenizer, plainTextTokenizer } from "./escapes/index.ts";
import {
  anchorTokenizer,
  dotTokenizer,
  escapeAnchorTokenizer,
  shorthandClassTokenizer,
  wordBoundaryTokenizer,
} from "./meta-tokens.ts";

/**
 * Letters come from both PCRE and POSIX ERE tables, so one grammar covers forms that no single
 * flavour here needs to have. The escaped-literal and plain-text readers pick up what the others
 * decline, such as "." inside a class.
 */
const grammar = {
  tokenizers: [
    dotTokenizer(),
    shorthandClassTokenizer({
      letters: shorthands.pcre,
      disallowedLetters: classDisallowedEscapes.pcre,
      // Keeps "\C" away from the shorthand reader; the tests below expect a "dot" token for it
      // instead.
      preflight: (letter) => letter !== "C",
    }),
    anchorTokenizer(),
    escapeAnchorTokenizer(anchors.posixEre),
    wordBoundaryTokenizer({ letters: wordBoundaries.posixEre }),
    charClassOpenTokenizer(),
    charClassCloseTokenizer(),
    escapedLiteralTokenizer(),
    plainTextTokenizer(),
  ],
};

type Flavor = ParserOptions["flavor"];

/**
 * Token 0 is the invisible alternator that starts the pattern, so index 1 is the first token with
 * text.
 */
function read(source: string, flavor: Flavor = "pcre", flags = ""): Token | undefined {
  return parseWith(grammar, source, { flavor, flags }).tokens[1];
}

// A capital letter does not always negate: "\D" is the negated digit class, but "\R" is a class of
// its own. In JavaScript "\w" needs both "i" and "u" for the case-folded mode, and "u" alone
// leaves it at ASCII.
test.each<[string, Flavor, string, object]>([
  [".", "pcre", "", { shorthandClass: "dot", negated: false }],
  [".", "pcre", "s", { shorthandClass: "any" }],
  ["\\C", "posix_ere", "", { shorthandClass: "dot" }],
  ["\\R", "pcre", "", { shorthandClass: "line-break", negated: false }],
  ["\\D", "pcre", "", { shorthandClass: "digit", negated: true, wordCharacterMode: undefined }],
  ["\\w", "pcre2", "u", { wordCharacterMode: "unicode", matchesUnicode: true }],
  ["\\w", "pcre2", "", { wordCharacterMode: "ascii", matchesUnicode: false }],
  [
    "\\w",
    "javascript",
    "iu",
    { wordCharacterMode: "unicode-case-folded-ascii", matchesUnicode: false },
  ],
  ["\\w", "javascript", "u", { wordCharacterMode: "ascii" }],
  ["\\s", "javascript", "", { matchesUnicode: true }],
])("shorthand %s of %s with flags '%s'", (source, flavor, flags, expected) => {
  // The row is spread last, so it could override the common fields; those it leaves out still have
  // to match.
  expect(read(source, flavor, flags)).toMatchObject({
    kind: "short-hand",
    matchLength: 1,
    quantifiable: true,
    ...expected,
  });
});

// The current flags are set directly here. "aW" and "aD" hold "\w" and "\d" to ASCII in spite of
// "u", while "\h" has no such flag set and stays Unicode.
test("PCRE2 keeps single classes to ASCII", () => {
  const [, word, digit, blank] = parseWith(grammar, "\\w\\d\\h", {
    flags: "u",
    overrideState: { flags: { initial: ["u"], current: ["u", "aW", "aD"] } },
  }).tokens;
  expect([word, digit, blank]).toMatchObject([
    { matchesUnicode: false },
    { matchesUnicode: false },
    { matchesUnicode: true },
  ]);
});

// The rows for "$" show the order of precedence: "D" alone turns the final line end into the
// absolute end, but with "m" present the result is a line end whether or not "D" is there. "\Z"
// depends on the flavour, not on a flag.
test.each<[string, Flavor, string, object]>([
  ["^", "pcre", "", { anchorKind: "absolute-start", lineTerminators: undefined }],
  [
    "^",
    "pcre",
    "m",
    { anchorKind: "line-start", matchesAfterFinalNewline: false, lineTerminators: ["\\n"] },
  ],
  ["^", "python", "m", { anchorKind: "line-start", matchesAfterFinalNewline: true }],
  ["$", "pcre", "", { anchorKind: "final-line-end", side: "end", lineTerminators: ["\\n"] }],
  ["$", "pcre", "D", { anchorKind: "absolute-end" }],
  ["$", "pcre", "mD", { anchorKind: "line-end" }],
  ["$", "javascript", "", { anchorKind: "absolute-end" }],
  ["\\Z", "pcre", "", { anchorKind: "final-line-end" }],
  ["\\Z", "python", "", { anchorKind: "absolute-end", isExplicitAbsolute: true }],
  ["\\`", "posix_ere", "", { anchorKind: "absolute-start", isExplicitAbsolute: true }],
])("anchor %s of %s with flags '%s'", (source, flavor, flags, expected) => {
  expect(read(source, flavor, flags)).toMatchObject({
    kind: "anchor",
    matchLength: 0,
    quantifiable: false,
    ...expected,
  });
});

// These run under the default flavour "pcre", yet "\<" and "\>" are read, because the letters come
// from the grammar's table and not from the flavour.
test.each([
  ["\\b", { matches: "both", negated: false }],
  ["\\B", { matches: "both", negated: true }],
  ["\\<", { matches: "start" }],
  ["\\>", { matches: "end" }],
])("word boundary %s", (source, expected) => {
  expect(read(source)).toMatchObject({ kind: "word-boundary", quantifiable: false, ...expected });
});

// The slice drops the pattern's alternator and the class opener in front, and the class closer at
// the end. "\N" and "\b" become text here, though "\b" outside a class is a word boundary.
test("only the shorthands that a class may hold are read inside one", () => {
  const { tokens } = parseWith(grammar, "[.^$\\d\\N\\b]", { flavor: "pcre" });
  const members = tokens.slice(2, -1).map(({ type, string }) => `${type} ${string}`);
  expect(members).toEqual(["text .", "text ^", "text $", "meta \\d", "text \\N", "text \\b"]);
});

// The first set belongs to the invisible alternator and the second to "\C" itself, so the taint
// has reached the parent.
test("one code unit of a character taints what holds it", () => {
  const { tokens } = parseWith(grammar, "\\C", { flavor: "pcre" });
  expect(tokens.map(({ taint }) => [...taint])).toEqual([["code-unit"], ["code-unit"]]);
});
