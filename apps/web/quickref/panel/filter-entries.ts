import type { RegexFlavor } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import type { QuickrefEntry } from "../content/entry.ts";

/** The entries of a flavour that a term finds, in their order; an empty term finds all of them. */
export function filterQuickrefEntries(
  entries: readonly QuickrefEntry[],
  term: string,
  flavor: RegexFlavor,
): QuickrefEntry[] {
  const wanted = term.toLowerCase();
  const words = wanted.split(/\s+/).filter(Boolean);
  return entries.filter((entry) => {
    if (!entry.flavors.includes(flavor)) return false;
    if (entry.token.toLowerCase().includes(wanted)) return true;
    if (t(entry.title).toLowerCase().includes(wanted)) return true;
    const keywords = entry.keywords.toLowerCase().split(" ");
    return (
      words.some((word) => keywords.includes(word)) ||
      words.every((word) => keywords.some((keyword) => keyword.startsWith(word)))
    );
  });
}
