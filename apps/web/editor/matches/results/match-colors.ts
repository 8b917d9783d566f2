import type { MatchGroup } from "../../../engines/index.ts";
import { getCssVariable } from "../../../state/index.ts";

/** Groups 1 to 6 have a colour each and 7 begins anew; 0 is the whole match's own. */
export function getMatchColorNumber(groupNum: number): number {
  return groupNum === 0 ? 0 : ((groupNum - 1) % 6) + 1;
}

/** Which of a group's colours: the ground behind the text or the line under it. */
export type MatchColorKind = "fill" | "border";

/**
 * The custom property that holds a group's colour. Every second match takes the alternate shades, so
 * that neighbours can be told apart.
 */
export function getMatchGroupColorVariable(
  groupNum: number,
  isAlternate: boolean,
  kind: MatchColorKind = "fill",
): string {
  const alternate = isAlternate ? "-alt" : "";
  const fill = kind === "fill" ? "-fill" : "";
  return `--match-group-${getMatchColorNumber(groupNum)}${alternate}${fill}`;
}

/** The colour itself, as the page computes it at present. */
export function getMatchGroupColor(
  groupNum: number,
  isAlternate: boolean,
  kind?: MatchColorKind,
): string {
  return String(getCssVariable(getMatchGroupColorVariable(groupNum, isAlternate, kind)));
}

/** The colour of the line around a group, for style sheets. */
export function getMatchBorder({ groupNum, match }: MatchGroup): string {
  return `var(${getMatchGroupColorVariable(groupNum, match % 2 === 1, "border")})`;
}
