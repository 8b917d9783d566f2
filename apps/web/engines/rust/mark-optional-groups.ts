import { isCapturingGroupOpener, type ParseResult, parseRegex } from "@sievelab/regex-parser";
import type { ReportedGroups } from "./capture-collector.ts";

type Token = ParseResult["tokens"][number];
type GroupToken = Extract<Token, { type: "group" }>;

export interface MarkedPattern {
  /** Matches what the original does. */
  pattern: string;
  groups: ReportedGroups;
  /** The user's names, indexed by group number, with 0 for the whole match. */
  groupNames: (string | null)[];
  /** The original may be wrong in a way that other names hide. */
  isDoubtful: boolean;
}

/**
 * Names the groups that can stay out of a match, and no others. The engine leaves them out of its
 * lists, so only a name tells which groups are there; and each name costs time in every match.
 */
export function markOptionalGroups(
  pattern: string,
  flags: string,
  delimiter: string,
): MarkedPattern {
  const { tokens, patternError } = parseRegex(pattern, { flavor: "rust", flags, delimiter });
  const hasAlternatives = tokens.filter(({ kind }) => kind === "pattern").length > 1;
  const openers = tokens.filter(isCapturingGroupOpener) as GroupToken[];

  const groupNames: (string | null)[] = [null];
  const constant = [0];
  const optional = new Map<string, number>();
  let marked = "";
  let copied = 0;
  for (const [index, opener] of openers.entries()) {
    const number = index + 1;
    const name = `g${number}`;
    const isOptional = hasAlternatives || canStayOut(opener);
    if (isOptional) optional.set(name, number);
    else constant.push(number);
    groupNames.push(opener.subpattern ?? null);
    marked += pattern.slice(copied, opener.position.start) + (isOptional ? `(?<${name}>` : "(");
    copied = opener.position.end;
  }
  return {
    pattern: marked + pattern.slice(copied),
    groups: { count: openers.length + 1, constant, optional },
    groupNames,
    isDoubtful: patternError,
  };
}

/** Whether the group or one around it may be repeated no times or has a rival alternative. */
function canStayOut(opener: GroupToken): boolean {
  for (let token: Token | undefined = opener; token; token = token.parent) {
    if (token.type !== "group") continue;
    const { quantifier } = token;
    const leasts = [
      quantifier?.from,
      ...(quantifier?.multiplierTokens ?? []).map((it) => it.derivedFrom),
    ];
    if (leasts.includes(0)) return true;
    if (token !== opener && (token.alternatives ?? 0) > 1) return true;
  }
  return false;
}
