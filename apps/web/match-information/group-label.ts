import type { TextKey } from "@sievelab/translations";
import type { MatchGroup } from "../engines/index.ts";

/**
 * What a group is called in the list of matches: a text, and what stands in its placeholders. `name`
 * is a number for a group without one.
 */
export function getGroupLabel(
  { groupNum, match, mark, captureNum = -1 }: MatchGroup,
  name: string | number,
  format: (value: number) => string,
): [text: TextKey, ...values: string[]] {
  if (groupNum === 0) {
    const number = format(match + 1);
    return mark ? ["Match {1} ({2})", number, mark] : ["Match {1}", number];
  }
  const shownName = typeof name === "number" ? format(name) : name;
  return captureNum === -1
    ? ["Group {1}", shownName]
    : ["Group {1}.{2}", shownName, format(captureNum + 1)];
}
