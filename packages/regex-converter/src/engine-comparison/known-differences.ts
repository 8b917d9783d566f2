import type { PatternConversion } from "../records.ts";

interface KnownDifference {
  reason: string;
  /** The source or the target is one of these, when there are any. */
  flavors?: string[];
  /** What the source pattern holds. */
  regex?: RegExp;
  /** What the target pattern is. */
  target?: RegExp;
  /** What the test string holds. */
  text?: RegExp;
}

/** Peculiarities of engines that no conversion can foresee. */
const knownDifferences: KnownDifference[] = [
  {
    reason: "The older PCRE wants the first character of a match to be one behind the lookahead.",
    flavors: ["pcre"],
    regex: /^(?:\(\?s\))?\(\?=/,
  },
  {
    reason:
      "The older PCRE has its own way with conditions, repeated assertions and the groups in them.",
    flavors: ["pcre"],
    regex:
      /\(\?\((?:\?|R|DEFINE|1\)\^)|\(\?<DEFINE>|\(\?<=\(\?[=!].\)[*+?]|\(\?=\(.\)\|\(.\)\).*\)\*/,
  },
  {
    reason: "The older PCRE knows fewer characters than the others.",
    flavors: ["pcre"],
    regex: /\\p\{\^?(?:[A-Z][a-z_]{2,}|sc:\w+|Xwd)\}/i,
    text: /[^ -~]/,
  },
  {
    reason: "The older PCRE has names of ASCII only, and misses marks in a class of opposites.",
    flavors: ["pcre"],
    regex: /\(\?<[^ -~]|\[\\W\\pL\]/,
  },
  {
    reason: "Ignoring case, grep and sed don't take the Kelvin sign for a letter K.",
    flavors: ["posix_bre"],
    regex: /\\u212a/,
  },
  {
    reason: "Boost takes a letter for its own name.",
    flavors: ["posix_ere"],
    regex: /\\N\{.\}/,
  },
  {
    reason: "The older PCRE has other borders between graphemes.",
    flavors: ["pcre"],
    regex: /\\X/,
  },
  {
    reason: "Engines know the letters of their own year.",
    flavors: ["pcre", "java"],
    text: /[\u{10570}-\u{105bf}\u{1b122}\u{1e900}-\u{1e943}]/u,
  },
  {
    reason: "Ignoring case, references are compared letter by letter in small ones.",
    flavors: ["python", "dotnet"],
    regex: /\\1/,
    text: /[Σσµ]/,
  },
  {
    reason: "The engine refuses what would take too much memory.",
    flavors: ["rust", "pcre", "pcre2"],
    regex: /\{,?65535|\{128\}\)\{128\}/,
  },
  {
    reason: "A possessive repetition keeps what the groups of its last, failed round have matched.",
    flavors: ["pcre", "java"],
    regex: /\)[+*}]\+/,
  },
  {
    reason: "Java enters a group that holds nothing once less than others.",
    flavors: ["java"],
    regex: /\(\)[*+]/,
  },
  {
    reason: "Ignoring case, engines disagree on the rare forms of some letters.",
    text: /[\u017f\u212a\u0130\u0131\u1e9e\u1c80-\u1c88]/,
  },
  {
    reason: "Ignoring case, Boost turns the capital ends of a range into small ones, and × into ÷.",
    flavors: ["posix_ere", "posix_bre"],
    text: /[×÷]/,
  },
  {
    reason: "Lookbehinds miss characters beyond U+FFFF in Java.",
    flavors: ["java"],
    text: /[\u{10000}-\u{10ffff}]/u,
    target: /\(\?<[=!]/,
  },
  {
    reason: "Properties hold nothing beyond U+FFFF in .NET.",
    flavors: ["dotnet"],
    text: /[\u{10000}-\u{10ffff}]/u,
    regex: /\\[dpw]|\[:/i,
  },
  {
    reason: "Python's engine is built for 32 bits, and counts no further.",
    flavors: ["python"],
    regex: /\{2147483647\}/,
  },
  {
    reason: "Python looks for the first character of a match with the flags of the whole pattern.",
    flavors: ["python"],
    regex: /^\(\?[a-z]*[au][a-z]*:/,
  },
  {
    reason: "Java finds an operator in blanks and ampersands that nobody writes so.",
    flavors: ["java"],
    regex: /& &|&&&/,
  },
  {
    reason: "Rust's engine reports the bracket that it takes for the end of a range.",
    flavors: ["rust"],
    regex: /-\[(?!\^?\])/,
  },
  {
    reason: "Boost refuses an empty basic pattern, which nobody needs.",
    flavors: ["posix_bre"],
    target: /^$/,
  },
  {
    reason: "With flag s, Boost reads basic patterns in another dialect.",
    flavors: ["posix_bre"],
    regex: /\.\*\?/,
  },
];

/** Whether it is known why two engines find something else in a test string. */
export function isKnownDifference({ source, target }: PatternConversion, text: string): boolean {
  const fits = (test: RegExp | undefined, value: string) => test?.test(value) !== false;
  return knownDifferences.some(
    (known) =>
      (known.flavors?.some((flavor) => flavor === source.flavor || flavor === target.flavor) ??
        true) &&
      fits(known.regex, source.regex) &&
      fits(known.target, target.regex) &&
      fits(known.text, text),
  );
}
