import { getMatchColorNumber } from "../../../match-information/index.ts";
import { getCssVariable } from "../../../page/index.ts";
import type { PaintedGroup } from "./match-spans.ts";

/** Which of a group's colours: the ground behind the text or the line under it. */
type MatchColorKind = "fill" | "border";

/** Every second match takes the alternate shades, so that neighbours can be told apart. */
function getMatchGroupColorVariable(
  { groupNum, match }: PaintedGroup,
  kind: MatchColorKind,
): string {
  const alternate = match % 2 ? "-alt" : "";
  const fill = kind === "fill" ? "-fill" : "";
  return `--match-group-${getMatchColorNumber(groupNum)}${alternate}${fill}`;
}

/** The colour of a group as the page computes it at present. */
export function getMatchGroupColor(group: PaintedGroup, kind: MatchColorKind): string {
  return String(getCssVariable(getMatchGroupColorVariable(group, kind)));
}

/** The colour of the line around a group, for a style that stays right when the colours change. */
export function getMatchBorder(group: PaintedGroup): string {
  return `var(${getMatchGroupColorVariable(group, "border")})`;
}
