/*
 * Holds the characters behind whitespace, word and named classes for each flavour, as ranges of
 * code points and Unicode properties. The lookups choose between an ASCII set and a flavour's
 * Unicode set, and give undefined where the latter is not known, which callers must not read as an
 * empty set. The tables are built once on load and their entries are handed out without copying,
 * so a caller that needs a variant has to make a new set.
 */
import type { RegexFlavor, TokenOf } from "@sievelab/regex-parser";
import {
  type CharacterSet,
  type CodePointRange,
  categoriesSet,
  emptySet,
  rangesSet,
  unite,
} from "./character-set.ts";

const digits: CodePointRange = [48, 57];
const upper: CodePointRange = [65, 90];
const lower: CodePointRange = [97, 122];
const asciiSpaces: readonly CodePointRange[] = [
  [9, 13],
  [32, 32],
];
/**
 * Leaves out 133, because JavaScript's whitespace is built from this list and does not hold it;
 * allSpaces adds it for the others.
 */
const unicodeSpaces: readonly CodePointRange[] = [
  [160, 160],
  [5760, 5760],
  [8192, 8202],
  [8232, 8233],
  [8239, 8239],
  [8287, 8287],
  [12288, 12288],
];
const mongolianSeparator: CodePointRange = [6158, 6158];
const nextLine: CodePointRange = [133, 133];

/**
 * The line and paragraph separators 8232 and 8233 are missing here, as they belong to the vertical
 * spaces.
 */
export const horizontalSpaces: CharacterSet = rangesSet(
  ...[9, 32, 160, 5760, 6158].map((code): CodePointRange => [code, code]),
  [8192, 8202],
  ...[8239, 8287, 12288].map((code): CodePointRange => [code, code]),
);

export const verticalSpaces: CharacterSet = rangesSet([10, 13], nextLine, [8232, 8233]);

const allSpaces = [...asciiSpaces, nextLine, ...unicodeSpaces];

/** What counts as whitespace where shorthands know all scripts. */
const unicodeWhitespace: Record<RegexFlavor, CharacterSet> = {
  pcre: rangesSet(...allSpaces, mongolianSeparator),
  pcre2: rangesSet(...allSpaces, mongolianSeparator),
  java: rangesSet(...allSpaces, mongolianSeparator),
  javascript: rangesSet(...asciiSpaces, ...unicodeSpaces, [65279, 65279]),
  python: rangesSet(...allSpaces, [28, 31]),
  posix_ere: rangesSet(...allSpaces, [28, 31]),
  posix_bre: rangesSet(...allSpaces, [28, 31]),
  dotnet: rangesSet(...allSpaces),
  rust: rangesSet(...allSpaces),
  golang: rangesSet(...allSpaces),
};

export function getWhitespaceSet(
  flavor: RegexFlavor,
  { type, matchesUnicode }: TokenOf<"meta" | "posix-class">,
): CharacterSet {
  // Comes before the exception for Go, which concerns the ASCII shorthand alone.
  if (matchesUnicode) return unicodeWhitespace[flavor];
  // Go's shorthand leaves out the vertical tab, its named class does not.
  return flavor === "golang" && type === "meta"
    ? rangesSet([9, 10], [12, 13], [32, 32])
    : rangesSet(...asciiSpaces);
}

/**
 * The order of the ranges does not matter, since setsEqual sorts and merges them before it
 * compares.
 */
const asciiWord = rangesSet(upper, lower, digits, [95, 95]);

/**
 * The underscore needs a range of its own because its category, Pc, is not listed; sets that
 * include Pc hold it already.
 */
const posixWord: CharacterSet = {
  ranges: [[95, 95]],
  properties: categoriesSet("L", "Mn", "Nd").properties,
  negated: false,
};

/** The characters of words where shorthands know all scripts; absent where that is not known. */
const unicodeWord: Partial<Record<RegexFlavor, CharacterSet>> = {
  python: unite([rangesSet([95, 95]), categoriesSet("L", "N")]),
  pcre: unite([rangesSet([95, 95]), categoriesSet("L", "N")]),
  pcre2: categoriesSet("L", "N", "Mn", "Pc"),
  dotnet: categoriesSet("L", "Mn", "Nd", "Pc"),
  java: unicodeWordWithJoiners(),
  rust: unicodeWordWithJoiners(),
  posix_ere: posixWord,
  posix_bre: posixWord,
};

/**
 * A function declaration, so that the table above can call it while the module loads.
 */
function unicodeWordWithJoiners(): CharacterSet {
  return {
    ranges: [[8204, 8205]],
    properties: [
      { kind: "binary", name: "Alphabetic" },
      ...categoriesSet("M", "Nd", "Pc").properties,
    ],
    negated: false,
  };
}

export function getWordSet(
  flavor: RegexFlavor,
  mode: TokenOf<"meta">["wordCharacterMode"],
): CharacterSet | undefined {
  if (mode === "ascii") return asciiWord;
  // JavaScript and Go have no entry in the table, so their Unicode mode gives undefined, as does a
  // missing mode.
  return mode === "unicode" ? unicodeWord[flavor] : undefined;
}

/**
 * The keys are in lower case and also decide which property names isPosixProperty accepts, so a
 * new key changes how `\p{...}` is read. The sets fit together: graph is print without 32, and
 * punct is graph without alnum, which leaves its four ranges.
 */
export const asciiClasses: Readonly<Record<string, CharacterSet>> = {
  space: rangesSet(...asciiSpaces),
  digit: rangesSet(digits),
  lower: rangesSet(lower),
  upper: rangesSet(upper),
  alpha: rangesSet(upper, lower),
  alnum: rangesSet(upper, lower, digits),
  ascii: rangesSet([0, 127]),
  blank: rangesSet([9, 9], [32, 32]),
  cntrl: rangesSet([0, 31], [127, 127]),
  graph: rangesSet([33, 126]),
  print: rangesSet([32, 126]),
  punct: rangesSet([33, 47], [58, 64], [91, 96], [123, 126]),
  word: asciiWord,
  xdigit: rangesSet(digits, [65, 70], [97, 102]),
};

const commonUnicodeClasses = {
  alpha: categoriesSet("L"),
  lower: categoriesSet("Ll"),
  upper: categoriesSet("Lu"),
};

/**
 * Names absent here, such as punct or graph, come out as unknown in Unicode mode and do not fall
 * back to ASCII. The classes digit, word and space are absent too, but getPosixClassSet answers
 * them before it looks here.
 */
const pcreUnicodeClasses: Readonly<Record<string, CharacterSet>> = {
  ...commonUnicodeClasses,
  alnum: categoriesSet("L", "N"),
  cntrl: categoriesSet("Cc"),
  blank: horizontalSpaces,
};

/**
 * The tab is a control character and not in Zs, so blank lists it as a range.
 */
const posixUnicodeClasses: Readonly<Record<string, CharacterSet>> = {
  ...commonUnicodeClasses,
  alnum: categoriesSet("L", "Nd"),
  cntrl: categoriesSet("Cc", "Cf", "Zl", "Zp"),
  punct: categoriesSet("P"),
  blank: { ranges: [[9, 9]], properties: categoriesSet("Zs").properties, negated: false },
};

/** What the named classes hold where they know all scripts, as far as that is known. */
export const unicodeClasses: Partial<Record<RegexFlavor, Readonly<Record<string, CharacterSet>>>> =
  {
    // The older library keeps its control characters to ASCII.
    pcre: { ...pcreUnicodeClasses, cntrl: rangesSet([0, 31], [127, 127]) },
    pcre2: pcreUnicodeClasses,
    posix_ere: posixUnicodeClasses,
    posix_bre: posixUnicodeClasses,
  };

export const decimalDigits = categoriesSet("Nd");

/**
 * Nothing is listed and the set is negated, so each character counts as held; negating it again
 * gives the empty set.
 */
export const everything: CharacterSet = { ...emptySet, negated: true };
