/*
 * Decides whether a difference between two engines is one to expect, by a table of their
 * peculiarities. An entry describes a conversion by the flavours on either side, the source
 * pattern, the target pattern and the test string. What an entry leaves out sets no condition, and
 * what it gives must hold together. One fitting entry is enough, so their order doesn't matter.
 */
import type { PatternConversion } from "../records.ts";

interface KnownDifference {
  /**
   * Explains the entry to readers; the lookup doesn't use it.
   */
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
    reason: "The older PCRE has its own way with conditions on groups and calls.",
    flavors: ["pcre"],
    regex: /\(\?\((?:R|1\)\^)|\(\?<DEFINE>/,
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
    flavors: ["posix_ere", "posix_bre"],
    regex: /\\u212a/,
  },
  {
    reason: "Engines know the letters of their own year.",
    flavors: ["pcre", "java"],
    text: /[\u{10570}-\u{105bf}\u{1b122}\u{1e900}-\u{1e943}]/u,
  },
  {
    reason: "A possessive repetition keeps what the groups of its last, failed round have matched.",
    flavors: ["pcre", "java"],
    regex: /\)[+*}]\+/,
  },
  {
    reason: "The older PCRE tries a repeated reference no further once flags change behind it.",
    flavors: ["pcre"],
    regex: /\\\d\{1,2\}\?\(\?-i\)/,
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
    reason: "Classes, letters and digits hold nothing beyond U+FFFF in .NET.",
    flavors: ["dotnet"],
    text: /[\u{10000}-\u{10ffff}]/u,
    regex: /\\[dpw]|\[:/i,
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
];

/** Whether it is known why two engines find something else in a test string. */
export function isKnownDifference({ source, target }: PatternConversion, text: string): boolean {
  // An absent expression yields undefined, which is not false and so fits. The expressions carry
  // no flag g or y, with which test() would remember its last position and make the answer depend
  // on earlier calls.
  const fits = (test: RegExp | undefined, value: string) => test?.test(value) !== false;
  // Flavours count on both sides, while the expressions each look at one text. A conversion from
  // pcre2 to java whose target holds "(?<=" is known for a text with U+1F600, by the entry on
  // lookbehinds, but not for "abc". An entry without flavours gets true from the ??, and one whose
  // flavours don't match keeps its false.
  return knownDifferences.some(
    (known) =>
      (known.flavors?.some((flavor) => flavor === source.flavor || flavor === target.flavor) ??
        true) &&
      fits(known.regex, source.regex) &&
      fits(known.target, target.regex) &&
      fits(known.text, text),
  );
}
