/*
 * Holds the explanations against real regex engines. Each test explains a pattern, takes the claim
 * out of the result, as sample regexes or as words, and runs the pattern in its flavor's engine to
 * see whether the claim is true there. The claims concern equivalent patterns, line terminators,
 * and the words for letters, digits and scripts. Only characters in the test texts are compared,
 * so those texts decide what the tests can notice.
 */
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { openEngine } from "../../../../engines/open-engine.ts";
import { match } from "../../../../engines/shared/test-runs.ts";
import { explanationContentToText } from "../content/content-to-text.ts";
import { type ExplanationContent, isContentList } from "../content/explanation-content.ts";
import { explainPattern } from "../pattern/explain-pattern.ts";

/**
 * Gathers characters on which flavors and flags tend to differ: accented letters, a digit of
 * another script, combining marks, zero-width characters, and many kinds of space and line end. A
 * wrong equivalent goes unnoticed if the character that shows it is not in here.
 */
const characters =
  "aZ_5\t\n\v\f\r \x1c\x85\xa0éßÿ²½٣ǅªʰⅣ\u0301\u0903\u200d\u200b\u203f\u2028\u2029\u1680\u2003\u202f\u3000\ufeff漢Ωк$+~!«€\0ſK";

const shorthands = "\\d \\D \\w \\W \\s \\S".split(" ");
/**
 * Java takes the names with their capital, as in "\p{Alnum}", and the other flavors in lower case,
 * as in "[[:alnum:]]".
 */
const classNames = "Alnum Alpha Blank Cntrl Digit Graph Lower Print Punct Space Upper XDigit".split(
  " ",
);

/** The classes that have another way to write them; Java's named ones look like properties. */
const listPatterns = (flavor: RegexFlavor) => [
  ...shorthands,
  ...classNames.map((name) => (flavor === "java" ? `\\p{${name}}` : `[[:${name.toLowerCase()}:]]`)),
];

/** The pieces of regex that a content gives as examples. */
function listSamples(content: ExplanationContent): string[] {
  // Plain strings and empty contents hold no samples. From here on the function walks the tree and
  // keeps the samples in reading order.
  if (!content || typeof content !== "object") return [];
  if (isContentList(content)) return content.flatMap(listSamples);
  switch (content.type) {
    case "syntax":
      return content.kind === "sample" ? [String(content.content)] : [];
    case "message":
      // Samples are often values put into a message, as in "Equivalent to {1}".
      return listSamples(content.values);
    case "detail":
      // The visible content goes before its details, which matters to a caller that takes only the
      // first sample.
      return listSamples([content.content, content.details]);
    case "lines":
      return listSamples(content.items);
    default:
      return [];
  }
}

/** Gives the starts and ends of all matches, in the flavour's own engine. */
async function createFinder(flavor: RegexFlavor, flags: string) {
  // Opened once here, so the returned function can run many patterns on the same engine.
  const engine = await openEngine(flavor);
  return (regex: string, text: string): [start: number, end: number][] => {
    const run = match(engine, [regex, `g${flags}`, text], { flavor });
    const { utf16Offsets, offsets, matchGroupOffsets } = run.packedMatchResult;
    // The positions are later used to slice JavaScript strings, which count in UTF-16 units, so
    // UTF-16 offsets win wherever the engine's result has them.
    const positions = utf16Offsets ?? offsets;
    // The last entry is cut off because it starts no match. Each other entry is the number of a
    // match's first group, and positions holds a start and an end per group: group 3 has its start
    // at index 6 and its end at index 7.
    return Array.from(matchGroupOffsets.slice(0, -1), (group) => [
      positions[2 * group]!,
      positions[2 * group + 1]!,
    ]);
  };
}

/** Gives what a pattern finds, as one text. */
async function createReader(flavor: RegexFlavor, flags: string) {
  const find = await createFinder(flavor, flags);
  // The matches are joined without a separator, which suits patterns that take one character at a
  // time: the result is then the list of characters they accept.
  return (regex: string, text = characters): string =>
    find(regex, text)
      .map(([start, end]) => text.slice(start, end))
      .join("");
}

test.each<[flavor: RegexFlavor, flags: string]>([
  ["pcre2", ""],
  ["pcre2", "u"],
  ["pcre2", "iu"],
  ["pcre", ""],
  ["pcre", "u"],
  ["pcre", "iu"],
  ["javascript", ""],
  ["javascript", "iu"],
  ["python", "a"],
  ["golang", ""],
  ["java", ""],
  ["java", "U"],
  ["dotnet", ""],
  ["rust", ""],
  ["rust", "u"],
  ["posix_ere", ""],
])("what is called equivalent in %s with the flags %j is", async (flavor, flags) => {
  const options = { flavor, flags };
  const pairs = listPatterns(flavor).flatMap((pattern) => {
    // A flavor that rejects a class simply adds no pair, so one list of patterns can serve them
    // all.
    if (parseRegex(pattern, options).patternError) return [];
    const [node] = explainPattern(pattern, options).nodes;
    // The words may sit on the node's first child or on the node itself. The child is searched
    // first, and only the first sample counts.
    const [sample] = listSamples([node?.children[0]?.content, node?.content]);
    return sample ? [{ pattern, sample }] : [];
  });
  // Keeps the test from passing on an empty list: at least two patterns must have yielded a
  // sample.
  expect(pairs.length).toBeGreaterThan(1);
  const read = await createReader(flavor, flags);
  // Both sides carry the pattern and its sample, so a failure shows which pair disagrees.
  expect(pairs.map((pair) => ({ ...pair, found: read(pair.pattern) }))).toEqual(
    pairs.map((pair) => ({ ...pair, found: read(pair.sample) })),
  );
});

/** What may end a line, each after a letter of its own. */
const lineEnds: [letter: string, end: string, ...names: string[]][] = [
  ["a", "\n", "\\n"],
  ["b", "\r", "\\r"],
  ["c", "\x85", "\\x85", "\\u0085"],
  ["d", "\u2028", "\\u2028"],
  ["e", "\u2029", "\\u2029"],
  ["f", "\f", "\\f"],
  ["g", "\v", "\\v"],
];

/** The letters before those line ends that a content gives as examples. */
function listNamedEnds(content: ExplanationContent): string[] {
  const names = listSamples(content);
  return lineEnds.flatMap(([letter, , ...ways]) =>
    ways.some((name) => names.includes(name)) ? [letter] : [],
  );
}

test.each<[flavor: RegexFlavor, flags: string]>([
  ["pcre2", ""],
  ["pcre2", "D"],
  ["pcre", ""],
  ["javascript", ""],
  ["python", ""],
  ["golang", ""],
  ["java", ""],
  ["java", "d"],
  ["dotnet", ""],
  ["rust", "u"],
  ["rust", "uR"],
  ["posix_ere", ""],
  ["posix_bre", ""],
])("what is said to end a line or a text in %s with the flags %j does", async (flavor, flags) => {
  const explain = (regex: string, set = flags) =>
    explainPattern(regex, { flavor, flags: set }).nodes;

  // One pattern yields both nodes, the first for "$" and the second for the dot. The m flag makes
  // "$" match at the end of each line.
  const [anchor, dot] = explain("$.", `m${flags}`);
  const read = await createReader(flavor, `m${flags}`);
  // The text starts "a\nb\r", so a letter that is found tells which line end came after it.
  const text = lineEnds.map(([letter, end]) => letter + end).join("");
  expect([...read("[a-g]$", text)]).toEqual(listNamedEnds(anchor?.content));
  // The dot shows the reverse: it refuses line terminators, so the letters missing from its
  // matches are those whose line end it does not take.
  const beforeDot = read("[a-g].", text);
  expect(lineEnds.map(([it]) => it).filter((it) => !beforeDot.includes(it))).toEqual(
    listNamedEnds(dot?.content),
  );

  // Without the added m flag, the anchors are tested at the end of the text.
  const readOneLine = await createReader(flavor, flags);
  for (const end of ["$", "\\Z", "\\z"]) {
    const { patternError, tokens } = parseRegex(end, { flavor, flags });
    // Some flavors reject "\Z" or "\z" or read it as a plain letter, and those are skipped.
    if (patternError || tokens[1]?.type !== "meta") continue;
    // Each line end gets a text of its own, because an anchor for the end of a text could only
    // ever find the last one in a shared text.
    const found = lineEnds.flatMap(([letter, ending]) => [
      ...readOneLine(`[a-g]${end}`, letter + ending),
    ]);
    // The anchor stands in both lists only so that a failure names it.
    expect([end, ...found]).toEqual([end, ...listNamedEnds(explain(end)[0]?.content)]);
  }
});

/** Whether a character is what the words say, in the case that stands there. */
type Meaning = (character: string) => boolean;

/**
 * The expressions given here must not have the g flag, or test would remember its position from
 * one character to the next.
 */
const isIn =
  (set: RegExp): Meaning =>
  (character) =>
    set.test(character);

/** The words for single characters, up to a note about their case. */
const meanings: [words: RegExp, getMeaning: (...found: string[]) => Meaning][] = [
  [/^the literal "(.)"/, (letter) => (character) => character === letter],
  [
    /^one character from "(.)" \(.*\) to "(.)"/,
    (first = "", last = "") =>
      (character) =>
        character >= first && character <= last,
  ],
  [/^a digit/, () => isIn(/\d/)],
  [/^a Unicode decimal digit/, () => isIn(/\p{Nd}/u)],
  [/^an uppercase letter \[A-Z\]/, () => isIn(/[A-Z]/)],
  [/^a lowercase letter \[a-z\]/, () => isIn(/[a-z]/)],
  [/^(?:an|a Unicode) uppercase letter/, () => isIn(/\p{Lu}/u)],
  [/^a(?: Unicode)? lowercase letter/, () => isIn(/\p{Ll}/u)],
  [/^a Unicode letter/, () => isIn(/\p{L}/u)],
  [/^characters for which the Upper/, () => isIn(/\p{Uppercase}/u)],
  [/^characters for which the Lower/, () => isIn(/\p{Lowercase}/u)],
  [
    /^characters whose Script property is (\w+)/,
    (name) => isIn(new RegExp(`\\p{sc=${name}}`, "u")),
  ],
  [
    /^characters whose Script_Extensions property includes (\w+)/,
    (name) => isIn(new RegExp(`\\p{scx=${name}}`, "u")),
  ],
];

/**
 * Turns the words of an explanation into a test for single characters. The first entry that fits
 * the start of the words wins, so in meanings "an uppercase letter [A-Z]" has to stand before the
 * wider "an uppercase letter".
 */
function readMeaning(words: string): Meaning {
  for (const [start, getMeaning] of meanings) {
    const found = start.exec(words);
    if (!found) continue;
    // Leaves out the whole match and passes on what was captured, such as the two ends of a range
    // or the name of a script.
    const isMeant = getMeaning(...found.slice(1));
    const foldsAll = words.includes("(case insensitive)");
    if (!foldsAll && !words.includes("(case insensitive for ASCII letters only)")) return isMeant;
    // With a note about case, a character also counts through its lower or upper case. If the
    // words name "k", then "K" counts under either note; if they name "é", "É" counts only under
    // the full one, since it is not below "\x80".
    return (character) =>
      isMeant(character) ||
      ((foldsAll || character < "\x80") &&
        (isMeant(character.toLowerCase()) || isMeant(character.toUpperCase())));
  }
  // Unknown words fail the test and are not passed over, so a new wording needs an entry in
  // meanings.
  throw new Error(`Nobody knows what is meant by: ${words}`);
}

test.each<[flavor: RegexFlavor, flags: string]>([
  ["pcre2", ""],
  ["pcre2", "u"],
  ["pcre", ""],
  ["pcre", "u"],
  ["javascript", ""],
  ["javascript", "u"],
  ["javascript", "v"],
  ["python", ""],
  ["python", "a"],
  ["golang", ""],
  ["java", ""],
  ["java", "u"],
  ["java", "U"],
  ["dotnet", ""],
  ["rust", ""],
  ["rust", "u"],
  ["posix_ere", ""],
  ["posix_bre", ""],
])(
  "the words for letters, digits and scripts are true in %s with the flags %j",
  async (flavor, base) => {
    // Mixes cases, accents, digits and scripts. The ideographic comma at the end tells Script from
    // Script_Extensions, as only the latter counts it as Han.
    const text = "aAkKéÉΩω5٣漢、";
    const patterns =
      "k É [a-k] [à-é] [a-é] \\d [\\d] \\p{Lu} \\p{Ll} \\p{Uppercase} \\p{Upper} \\p{Lower} \\u \\l [[:upper:]] [[:lower:]] \\p{Greek} \\p{IsHan} \\p{Han} \\p{sc=Han} \\p{scx=Han}";
    // Every set of flags runs a second time with i, which brings in the notes about case.
    for (const flags of [base, `${base}i`]) {
      const options = { flavor, flags };
      const read = await createReader(flavor, flags);
      const outcomes = patterns.split(" ").flatMap((pattern) => {
        const { tokens, patternError } = parseRegex(pattern, options);
        // Where a flavour has no such class, its letters stand for themselves.
        const isClass = pattern.startsWith("[[")
          ? tokens.some(({ type }) => type === "posix-class")
          : !pattern.startsWith("\\") || tokens[1]?.type !== "text";
        // What a flavor rejects or reads as plain letters has no claim to check.
        if (patternError || !isClass) return [];
        const [node] = explainPattern(pattern, options).nodes;
        const words = explanationContentToText(node?.children[0]?.content ?? node?.content);
        // Built from the same text in the same order as found, so the two strings can be compared
        // as they are.
        const said = [...text].filter(readMeaning(words)).join("");
        return [{ pattern, words, said, found: read(pattern, text) }];
      });
      // At least five patterns must be left after the skipping, or the comparison would prove
      // little.
      expect(outcomes.length).toBeGreaterThan(4);
      // Keeping only the mismatches makes a failure list each wrong pattern with its words and
      // both results.
      expect(outcomes.filter(({ said, found }) => said !== found)).toEqual([]);
    }
  },
);
