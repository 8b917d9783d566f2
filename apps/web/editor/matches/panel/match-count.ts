import { t } from "@sievelab/translations";

/** How many matches there are, in words. */
export function describeMatchCount(count: number, format: (value: number) => string): string {
  if (count === 0) return t("No match");
  return t(count === 1 ? "{1} match" : "{1} matches", format(count));
}
