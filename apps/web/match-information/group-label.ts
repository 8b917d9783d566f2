import { t } from "@sievelab/translations";
import type { MatchGroup } from "../engines/index.ts";

/** What a group is called in the list of matches; `name` is a number for one without a name. */
export function getGroupLabel(
  { groupNum, match, mark, captureNum = -1 }: MatchGroup,
  name: string | number,
  format: (value: number) => string,
): string {
  if (groupNum === 0) {
    return mark ? t("Match {1} ({2})", format(match + 1), mark) : t("Match {1}", format(match + 1));
  }
  const shownName = typeof name === "number" ? format(name) : name;
  return captureNum === -1
    ? t("Group {1}", shownName)
    : t("Group {1}.{2}", shownName, format(captureNum + 1));
}
