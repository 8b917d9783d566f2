/*
 * Writes a Ruby program and a Minitest class, and decides which PCRE2 tokens Ruby reads the same
 * way. constructPattern serves both outputs: it adapts letter case first, then escapes, and wraps
 * the result in Regexp.new. It also needs the texts to be searched, since they help decide whether
 * the pattern is narrowed to ASCII. isRead judges tokens one by one for the reader, and some that
 * it accepts, such as \p{script=Greek}, rely on writeEscapes to rewrite them.
 */
import type { Token } from "@sievelab/regex-parser";
import type {
  CodeLanguage,
  ProgramInput,
  ReplacementSyntax,
  TestFileInput,
} from "../code-language.ts";
import { isPosix, leaveAscii, mapFlags } from "../writing/flags.ts";
import { ignoresCase, keepSharpS } from "../writing/keep-sharp-s.ts";
import { quoteRuby } from "../writing/quote-text.ts";
import { doubleBackslashes } from "../writing/replacement-syntax.ts";
import { type TestWords, writeTests } from "../writing/test-parts.ts";
import { when, writeCode } from "../writing/write-code.ts";

/** Ruby writes the numbers of characters beyond ASCII in its own way, and has only the names of scripts. */
function writeEscapes(regex: string): string {
  return regex.replace(
    /\\(?:x\{([\da-f]+)\}|x([89a-f][\da-f])|p\{sc(?:ript)?=|.)/gis,
    (text, long?: string, short?: string) =>
      long || short ? `\\u{${long ?? short}}` : text.replace(/(?<=\{).*/, ""),
  );
}

/** Ignoring case, Ruby forgets in classes that é and É are one letter. */
function writeCases(regex: string): string {
  // Escapes outside a class are matched only to step over them, so that \[ does not open a class.
  return regex.replace(/\\.|\[(?:\\.|[^\]])+\]/gs, (part) =>
    part.startsWith("\\")
      ? part
      : part.replace(/([à-öø-þ])(?:-(.))?/gi, (letters, first: string, last = first) => {
          // In Latin-1 the capitals with accents come before ß and the small letters after it, so
          // one comparison tells the case.
          const isSmall = first > "ß";
          // The capital of ÿ lies outside Latin-1, so a range up to ÿ is taken up to þ before it
          // is raised: à-ÿ gives À-Þ.
          const others = isSmall ? letters.replace("ÿ", "þ").toUpperCase() : letters.toLowerCase();
          // A range from one case into the other, such as À-ÿ, is left as it is.
          const isOneCase = /[À-ÿ]/.test(last) && last > "ß" === isSmall;
          // [é] becomes [éÉ], and [éÉ] does not change because the class already holds the other
          // letter.
          return isOneCase && !part.includes(others) ? letters + others : letters;
        }),
  );
}

function constructPattern(
  { regex, flags }: { regex: string; flags: string },
  texts: readonly string[],
): string {
  const options = mapFlags("ruby", flags).join(" | ");
  // Without it an edge of words would be none beside letters beyond ASCII, which \w does not hold.
  const isNarrow = !flags.includes("u") && /\\b/i.test(regex) && leaveAscii(texts);
  // writeCases looks for letters that stand in the pattern themselves, so it works on the text
  // before writeEscapes changes it.
  const cased = ignoresCase({ regex, flags }) ? keepSharpS(writeCases(regex)) : regex;
  // The prefix is put on last and at the front, so it holds for the whole pattern. With it \b
  // finds an edge between é and a, because é no longer counts as part of a word.
  const pattern = (isNarrow ? "(?a)" : "") + writeEscapes(cased);
  // Regexp.new takes a string, so slashes in the pattern need no escape, as they would between the
  // slashes of a literal.
  return `Regexp.new(${quoteRuby(pattern)}${options && `, ${options}`})`;
}

function missesGroups({
  conversion,
  namedGroups,
}: Pick<ProgramInput, "conversion" | "namedGroups">) {
  // In (a)(?<n>b), for example, Ruby captures n alone, and the program then says so in a comment.
  return (
    namedGroups.length > 0 &&
    conversion.targetParse.tokens.some(
      (token) => token.type === "group" && token.kind === "capturing",
    )
  );
}

function generateProgram({ isGlobal, isSubstituting, ...input }: ProgramInput): string {
  // scan hands its block texts and not a match object, so the block first fetches
  // Regexp.last_match, before anything else can match. For a single match, match runs its block
  // only on success. match_count is declared outside the block, so the last line can still read
  // it. In Ruby an empty text counts as true, so || replaces nil alone.
  return writeCode([
    "# Save as regex_example.rb and run: ruby regex_example.rb",
    missesGroups(input) && "# Beside groups with names Ruby does not capture the others.",
    `regex = ${constructPattern(
      input,
      input.testStrings.map(({ value }) => value),
    )}`,
    "test_strings = [",
    input.testStrings.map(({ name, value }) => `[${quoteRuby(name)}, ${quoteRuby(value)}],`),
    "]",
    isSubstituting && `substitution = ${quoteRuby(input.substString)}`,
    "",
    "test_strings.each do |name, input|",
    [
      'puts "Input: #{name}"',
      "",
      ...when(
        isSubstituting,
        `result = input.${isGlobal ? "gsub" : "sub"}(regex, substitution)`,
        "",
        "# Process the substitution result here.",
        'puts "Result: #{result}"',
      ),
      ...when(
        !isSubstituting,
        "match_count = 0",
        "",
        isGlobal ? "input.scan(regex) do" : "input.match(regex) do |match|",
        [
          isGlobal && "match = Regexp.last_match",
          "match_count += 1",
          "",
          "# Process this match here. match[0] is the full match; match[1], ... are captures.",
          'puts "Match #{match_count}: #{match[0]}"',
          'puts "  Range: #{match.begin(0)}-#{match.end(0)} (characters)"',
          "",
          "match.captures.each_with_index do |value, group|",
          ["puts \"  Group #{group + 1}: #{value || '<unmatched>'}\""],
          "end",
          "",
          "match.named_captures.each do |group, value|",
          ["puts \"  Group #{group}: #{value || '<unmatched>'}\""],
          "end",
        ],
        "end",
        "",
        'puts "No matches." if match_count.zero?',
      ),
    ],
    "end",
  ]);
}

const testWords: TestWords = {
  quote: quoteRuby,
  DOES_MATCH: () => "refute_nil match, message",
  DOES_NOT_MATCH: () => "assert_nil match, message",
  IS_NULL: () => "assert_nil actual, message",
  EQUALS: (expected) => `assert_equal ${expected}, actual, message`,
  CONTAINS: (expected) => `assert_includes actual, ${expected}, message`,
  STARTS_WITH: (expected) => `assert actual.start_with?(${expected}), message`,
  ENDS_WITH: (expected) => `assert actual.end_with?(${expected}), message`,
};

function generateTests(input: TestFileInput): string {
  // match[n] gives nil both for a group that took no part and for a number the pattern does not
  // have, so the number needs no check. The match itself is checked first, because nil has no
  // captures to read.
  return writeCode(
    [
      "# Requires minitest. Save as regex_test.rb and run: ruby regex_test.rb",
      'require "minitest/autorun"',
      "",
      "class RegexTest < Minitest::Test",
      [
        `PATTERN = ${constructPattern(
          input,
          input.tests.map(({ testString }) => testString),
        )}`,
        ...writeTests(input.tests, testWords, ({ number, name, text, group, ...test }) => [
          "",
          `def test_${number}`,
          [
            `message = ${name}`,
            `match = PATTERN.match(${text})`,
            "",
            ...when(test.isGrouped, "refute_nil match, message", `actual = match[${group}]`, ""),
            test.isCompared && "refute_nil actual, message",
            test.assertion,
          ],
          "end",
        ]),
      ],
      "end",
    ],
    2,
  );
}

/** Whether Ruby reads a token of PCRE2's as PCRE2 does. */
function isRead(token: Token): boolean {
  const { type, kind, string, stateData } = token;
  switch (type) {
    case "group":
      // The opening token decides about the group, so its end passes.
      if (token.isClosing) return true;
      // Only i and x mean the same in both. Ruby's m lets the dot match line breaks, which is the
      // work of s in PCRE2.
      if (kind === "modifier") return /^\(\?[ix-]+:$/.test(string);
      if (kind === "conditional") return /^\(\?\([\d<']/.test(string);
      // Behind it looks for texts of one length only.
      if (kind === "positive-lookbehind" || kind === "negative-lookbehind") {
        // A lookbehind passes if each child has a known length. Without a list of children the
        // result is undefined, which is not false, so it passes as well.
        return token.children?.every(({ matchLength }) => matchLength !== undefined) !== false;
      }
      // This turns down (?|…) and the groups written with (?P, for which Ruby has no syntax.
      return kind !== "branch-reset" && !string.startsWith("(?P");
    case "inline-modifier":
      return /^\(\?[ix-]+\)$/.test(string);
    // \k<name> and \k'name' pass for a named group, \1 and \k<1> for a numbered one. Other
    // spellings, such as \g{1} and \k{name}, do not.
    case "backreference":
      // A group with a name has no number for references.
      return token.referencedToken?.kind === "named-capturing"
        ? /^\\k[<']/.test(string)
        : /^\\(?:\d|k[<'])/.test(string);
    case "meta":
      // Its anchors always work on lines.
      if (kind === "anchor") return /^\\/.test(string) || stateData.flags.current.includes("m");
      // Other shorthands may exist in Ruby with another meaning: \h is a hexadecimal digit there
      // and horizontal white space in PCRE2.
      return (
        kind !== "short-hand" || (/^(?:\.|\\[dswDSWR])$/.test(string) && !token.matchesUnicode)
      );
    case "posix-class":
      // Ruby's POSIX classes hold letters beyond ASCII, so they agree only where the token does
      // too.
      return token.matchesUnicode === true;
    case "unicode-property":
      // Both \p{Greek} and \p{sc=Greek} pass, but not \pL without braces, nor other keys with an
      // equals sign. L& and names such as Xan belong to PCRE2.
      return (
        /^\\p\{(?:sc(?:ript)?=)?[^=]+$/i.test(string) && !/^(?:l&|x[a-z]{2})$/i.test(token.name)
      );
    case "text":
      if (kind === "quoted-literals") return false;
      // Its classes hold other classes, and what two of them share; it warns of a bracket that ends none.
      return (
        stateData.context.charClassDepth === 0 ||
        (!/^[[\]]$/.test(string) &&
          (string !== "&" || token.previousToken.physical?.string !== "&"))
      );
    case "text-escape":
      return !/^\\[oN]\{/.test(string);
    case "quantifier":
      // Ruby takes the plus in a{2,3}+ for a second quantifier and not for a possessive one. a++
      // and a*+ do pass.
      return token.behavior !== "possessive" || !string.startsWith("{");
    default:
      return !["subroutine", "verb", "callout", "posix-word-boundary"].includes(type);
  }
}

const replacement: ReplacementSyntax = {
  writeText: doubleBackslashes,
  writeReference: ({ number, name, isAmongNames }) => {
    // A name comes first, because beside named groups Ruby refuses references by number in the
    // pattern. Otherwise one digit is the limit: \10 in a replacement is group 1 and then a 0,
    // which is also why a digit after \1 needs no separator.
    if (name !== undefined) return `\\k<${name}>`;
    // Beside groups with names the others capture nothing.
    return isAmongNames || number > 9 ? null : `\\${number}`;
  },
  insertions: { "full-match": "\\0", "precedes-match": "\\`", "follows-match": "\\'" },
};

export const ruby: CodeLanguage = {
  reference: "https://docs.ruby-lang.org/en/4.0/Regexp.html",
  syntax: "ruby",
  // Its named classes go beyond ASCII, as those of POSIX patterns do.
  getReader: (flavor) => ({
    flavor: "pcre2",
    knownFlags: "gimsxuJ",
    isRead: isPosix({ flavor }) ? (token) => token.type === "posix-class" || isRead(token) : isRead,
  }),
  program: { filename: "regex_example.rb", generate: generateProgram },
  replacement,
  testFile: {
    filename: "regex_test.rb",
    framework: { name: "Minitest", url: "https://docs.seattlerb.org/minitest/" },
    generate: generateTests,
  },
};
