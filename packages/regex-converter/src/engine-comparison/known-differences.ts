import type { PatternConversion } from "../records.ts";

/** Peculiarities of engines that no conversion can foresee. */
const knownDifferences: { reason: string; flavors: string[]; regex: RegExp; target?: RegExp }[] = [
  {
    reason: "The engine refuses an empty basic pattern, which nobody needs.",
    flavors: ["posix_bre"],
    regex: /./,
    target: /^$/,
  },
  {
    reason: "Ignoring case, Boost takes a range between a sign and a letter for another one.",
    flavors: ["posix_ere", "posix_bre"],
    regex: /\[@-A\]/,
  },
  {
    reason: "Python's engine counts no further, being built for 32 bits.",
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
    reason: "The older PCRE wants the first character of a match to be one behind the lookahead.",
    flavors: ["pcre"],
    regex: /^(?:\(\?s\))?\(\?=/,
  },
  {
    reason: "A condition on a group named DEFINE holds nothing in the older PCRE.",
    flavors: ["pcre"],
    regex: /\(\?<DEFINE>/,
  },
  {
    reason: "A possessive repetition keeps what the groups of its last, failed round have matched.",
    flavors: ["pcre", "java"],
    regex: /\)[+*}]\+/,
  },
  {
    reason: "With flag s, Boost reads basic patterns in another dialect.",
    flavors: ["posix_bre"],
    regex: /\.\*\?/,
  },
];

export function isKnownDifference({ source, target }: PatternConversion): boolean {
  return knownDifferences.some(
    ({ flavors, regex, target: targetRegex = regex }) =>
      flavors.some((flavor) => flavor === source.flavor || flavor === target.flavor) &&
      regex.test(source.regex) &&
      (targetRegex === regex || targetRegex.test(target.regex)),
  );
}
