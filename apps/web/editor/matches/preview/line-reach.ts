import {
  type GroupToken,
  isLookahead,
  isLookbehind,
  parseRegex,
  type RegexFlavor,
  type Token,
} from "@sievelab/regex-parser";
import { getRegexParserOptions } from "../../../engines/index.ts";
import type { MatchRunConfiguration } from "../running/test-string-match.ts";
import { describeCharacters, LINE_FEED, VISIBLE } from "./character-set.ts";

/** With others a search may not go through the text from left to right, or an anchor be another one. */
const knownFlags = /^[gmixsuUJ]*$/;

/** Here the dot can match a line break, and alternatives compete by length. */
const unknownFlavors: ReadonlySet<RegexFlavor> = new Set(["posix_bre", "posix_ere"]);

/** How far the search for a match can look beyond the line in which it begins. */
export interface LineReach {
  /** In lines that have a stop; any number of others can lie between them. */
  lines: number;
  /** Finds a character over which no repetition goes on to further lines. */
  stop: RegExp;
}

/**
 * Tells how far a pattern can look. It is null when the pattern sets no limit, when it looks back over
 * a line break, and wherever this is not certain.
 */
export function getLineReach({
  regex,
  flavor,
  flags,
  delimiter,
}: Pick<MatchRunConfiguration, "regex" | "flavor" | "flags" | "delimiter">): LineReach | null {
  const findsAll = flags.includes("g");
  if (!findsAll || !knownFlags.test(flags) || unknownFlavors.has(flavor)) return null;
  const options = getRegexParserOptions({ flavor, flags, delimiter });
  const { tokens, patternError } = parseRegex(regex, options);
  if (patternError) return null;

  let lines = 0;
  let stops = VISIBLE;
  let mustStayInLine = false;
  for (const token of tokens) {
    if (token.ignoreToken || token.parent?.type === "char-class") continue;
    mustStayInLine ||= token.type === "backreference" || isGroupOfLookahead(token);
    if (staysInPlace(token)) continue;
    const characters = describeCharacters(token);
    if (!characters) return null;
    if (!(characters.may & LINE_FEED)) continue;
    lines += countOccurrences(token);
    if (getMostRepetitions(token) > 1) stops &= ~characters.may;
  }
  const isLimited = lines < Number.POSITIVE_INFINITY && stops !== 0n;
  return isLimited && !(mustStayInLine && lines > 0) ? { lines, stop: toRegExp(stops) } : null;
}

function toRegExp(characters: bigint): RegExp {
  const codes = Array.from({ length: 128 }, (_, code) => code).filter(
    (code) => characters & (1n << BigInt(code)),
  );
  return new RegExp(`[${codes.map((code) => `\\x${code.toString(16)}`).join("")}]`);
}

/** Such a group can stand lines away from its match. */
function isGroupOfLookahead(token: Token): boolean {
  if (token.type !== "group" || token.groupNumber === undefined) return false;
  for (let { parent } = token; parent; parent = parent.parent) {
    if (isLookahead(parent)) return true;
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

/** Whether a token matches no characters by itself and looks at none beyond its line. */
function staysInPlace(token: Token): boolean {
  switch (token.type) {
    case "alternator":
    // It reaches as far as its group, which is counted too.
    case "backreference":
    case "comment":
    case "inline-modifier":
    case "posix-word-boundary":
    case "quantifier":
    case "quantifier-modifier":
      return true;
    case "group":
      return plainGroups.has(token.kind);
    case "meta":
      return (
        token.kind === "word-boundary" ||
        token.anchorKind === "line-start" ||
        token.anchorKind === "line-end"
      );
    default:
      return false;
  }
}

/** How often a token, with its own repetitions, can come up on the way through the pattern. */
function countOccurrences(token: Token): number {
  let count = 1;
  for (let { parent } = token; parent; parent = parent.parent) {
    if (isLookbehind(parent)) return Number.POSITIVE_INFINITY;
    count *= getMostRepetitions(parent);
  }
  return count;
}

function getMostRepetitions({ quantifier }: Token): number {
  return Math.max(1, quantifier?.to ?? 1);
}
