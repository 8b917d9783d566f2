import { type GroupToken, parseRegex, RegexFlavor, type Token } from "@sievelab/regex-parser";
import { PARSER_FEATURE_FLAGS } from "../../../engines/index.ts";
import type { MatchRunConfiguration } from "../running/test-string-match.ts";
import { type CharacterSet, describeCharacters } from "./character-set.ts";

/** With others a search may not go through the text from left to right, or an anchor be another one. */
const knownFlags = /^[gmixsuUJ]*$/;

/** Here the dot can match a line break, and alternatives compete by length. */
const unknownFlavors: ReadonlySet<RegexFlavor> = new Set([
  RegexFlavor.POSIX_BRE,
  RegexFlavor.POSIX_ERE,
]);

const UNLIMITED = Number.POSITIVE_INFINITY;

/**
 * How many lines beyond its own the search for a match can look at. Lines without a visible character
 * are not counted, since "\s*" passes over any number of them. It is infinite when the pattern sets
 * no limit, when it looks back over a line break, and wherever this is not certain.
 */
export function getLineReach({
  regex,
  flavor,
  flags,
  delimiter,
}: Pick<MatchRunConfiguration, "regex" | "flavor" | "flags" | "delimiter">): number {
  const findsAll = flags.includes("g");
  if (!findsAll || !knownFlags.test(flags) || unknownFlavors.has(flavor)) return UNLIMITED;
  const { tokens, patternError } = parseRegex(regex, {
    flavor,
    flags,
    delimiter,
    featureFlags: PARSER_FEATURE_FLAGS,
    invalidFlagsBehavior: "sanitize",
  });
  if (patternError) return UNLIMITED;

  let reach = 0;
  let mustStayInLine = false;
  for (const token of tokens) {
    if (token.ignoreToken || token.parent?.type === "char-class") continue;
    reach += getReachOfToken(token);
    mustStayInLine ||= token.type === "backreference" || isGroupOfLookahead(token);
  }
  return mustStayInLine && reach > 0 ? UNLIMITED : reach;
}

/** Such a group can stand lines away from its match. */
function isGroupOfLookahead(token: Token): boolean {
  if (token.type !== "group" || token.groupNumber === undefined) return false;
  for (let { parent } = token; parent; parent = parent.parent) {
    if (parent.type === "group" && isLookahead(parent)) return true;
  }
  return false;
}

/** Groups whose content is matched where they stand. */
const plainGroups: ReadonlySet<GroupToken["kind"]> = new Set<GroupToken["kind"]>([
  "capturing",
  "named-capturing",
  "non-capturing",
  "atomic",
  "modifier",
  "positive-lookahead",
  "negative-lookahead",
  "positive-lookbehind",
  "negative-lookbehind",
]);

function getReachOfToken(token: Token): number {
  switch (token.type) {
    case "alternator":
    // It reaches as far as its group, which has been counted.
    case "backreference":
    case "comment":
    case "inline-modifier":
    case "posix-word-boundary":
    case "quantifier":
    case "quantifier-modifier":
      return 0;
    case "group":
      return plainGroups.has(token.kind) ? 0 : UNLIMITED;
    case "meta":
      if (token.kind === "word-boundary") return 0;
      if (token.kind === "anchor") {
        return token.anchorKind === "line-start" || token.anchorKind === "line-end" ? 0 : UNLIMITED;
      }
  }
  const characters = describeCharacters(token);
  return characters ? countLineBreaks(token, characters) : UNLIMITED;
}

/** How many lines further a token and its repetitions can lead. */
function countLineBreaks(token: Token, { hasLineFeed, isBlank }: CharacterSet): number {
  if (hasLineFeed === false) return 0;
  let count = isBlank ? 1 : getMostRepetitions(token);
  for (let { parent } = token; parent; parent = parent.parent) {
    if (parent.type === "group" && isLookbehind(parent)) return UNLIMITED;
    count *= getMostRepetitions(parent);
  }
  return count;
}

function getMostRepetitions({ quantifier }: Token): number {
  return Math.max(1, quantifier?.to ?? 1);
}

function isLookahead({ kind }: GroupToken): boolean {
  return kind === "positive-lookahead" || kind === "negative-lookahead";
}

function isLookbehind({ kind }: GroupToken): boolean {
  return kind === "positive-lookbehind" || kind === "negative-lookbehind";
}
