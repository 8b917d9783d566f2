import { t } from "@sievelab/translations";

/** Says how many matches there are, as a result of its own. */
export function formatMatchCount(count: number): string {
  if (count === 0) return t("No matches");
  return count === 1 ? t("{1} match", count) : t("{1} matches", count);
}

/** Says the same within a sentence. */
export function formatMatchCountInSentence(count: number): string {
  return count === 0 ? t("no matches") : formatMatchCount(count);
}
