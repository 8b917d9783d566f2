import { isCapturingGroupOpener, type ParseResult, parseRegex } from "@sievelab/regex-parser";

type Token = ParseResult["tokens"][number];
type GroupToken = Extract<Token, { type: "group" }>;

export interface NamedPattern {
  /** Matches what the original does. */
  pattern: string;
  /** The numbers of the groups that got names. */
  optionalGroups: number[];
  /** The user's names, indexed by group number, with 0 for the whole match. */
  groupNames: (string | null)[];
  /** The original may be wrong in a way that other names hide. */
  isDoubtful: boolean;
}

/** Longer than two names that the engine sets beside those of groups. */
const SHORTEST_NAME = 5;

/**
 * Gives names to the groups that can stay out of a match, and to no others. The engine leaves them out
 * of its list of groups, so that only names tell which ones are there: their length is the number.
 */
export function nameOptionalGroups(
  pattern: string,
  flags: string,
  delimiter: string,
): NamedPattern {
  const { tokens, patternError } = parseRegex(pattern, { flavor: "rust", flags, delimiter });
  const hasAlternatives = tokens.filter(({ kind }) => kind === "pattern").length > 1;
  const openers = tokens.filter(isCapturingGroupOpener) as GroupToken[];
  const optionalGroups: number[] = [];
  let named = "";
  let copied = 0;
  for (const [index, opener] of openers.entries()) {
    const isOptional = hasAlternatives || canStayOut(opener);
    if (isOptional) optionalGroups.push(index + 1);
    named += pattern.slice(copied, opener.position.start);
    named += isOptional ? `(?<${"g".repeat(SHORTEST_NAME + index)}>` : "(";
    copied = opener.position.end;
  }
  return {
    pattern: named + pattern.slice(copied),
    optionalGroups,
    groupNames: [null, ...openers.map(({ subpattern }) => subpattern ?? null)],
    isDoubtful: patternError,
  };
}

/** Whether the group or one around it may be repeated no times, or stands in one of several alternatives. */
function canStayOut(opener: GroupToken): boolean {
  for (let token: Token | undefined = opener; token; token = token.parent) {
    if (token.type !== "group") continue;
    const { from, multiplierTokens = [] } = token.quantifier ?? {};
    if ([from, ...multiplierTokens.map((it) => it.derivedFrom)].includes(0)) return true;
    if (token !== opener && (token.alternatives ?? 0) > 1) return true;
  }
  return false;
}
