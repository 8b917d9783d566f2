import type { PatternConversion } from "../records.ts";

/** Peculiarities of engines that no conversion can foresee. */
const knownDifferences: { reason: string; flavors: string[]; regex: RegExp }[] = [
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
    ({ flavors, regex }) =>
      flavors.some((flavor) => flavor === source.flavor || flavor === target.flavor) &&
      regex.test(source.regex),
  );
}
