import type { RegexFlavor } from "@sievelab/regex-parser";
import { getTranslation, type TextKey, t } from "@sievelab/translations";
import { matchesQuery } from "../../page/index.ts";
import { getParagraphs, type QuickrefEntry } from "../content/entry.ts";

/**
 * The entries of a flavour that a term finds, each kind in its order: those that are called so come
 * before those that only speak of it. An empty term finds all of them.
 */
export function filterQuickrefEntries(
  entries: readonly QuickrefEntry[],
  term: string,
  flavor: RegexFlavor,
): QuickrefEntry[] {
  const offered = entries.filter(({ flavors }) => flavors.includes(flavor));
  const wanted = term.toLowerCase();
  // One or two letters of the alphabet stand in almost every text.
  const isTooShort = /^[\x20-\x7E]{0,2}$/.test(term);
  const finders: ((entry: QuickrefEntry) => boolean)[] = [
    (entry) => isNamed(entry, wanted),
    ({ title, alsoCalled = [] }) => !isTooShort && speaksOf(term, [title, ...alsoCalled]),
    (entry) => !isTooShort && speaksOf(term, [entry.title, ...getParagraphs(entry, flavor)]),
  ];
  return [...new Set(finders.flatMap((isFound) => offered.filter(isFound)))];
}

const speaksOf = (term: string, texts: readonly TextKey[]): boolean =>
  matchesQuery(term, texts.map(getTranslation).join(" "));

function isNamed({ token, title, keywords }: QuickrefEntry, term: string): boolean {
  if (token.toLowerCase().includes(term) || t(title).toLowerCase().includes(term)) return true;
  const names = keywords.toLowerCase().split(" ");
  // What some write with a hyphen others write as one word, or as two.
  return ["-", "", " "].some((hyphen) => {
    const words = term
      .replace(/(?<=\p{L}{2})-/gu, hyphen)
      .split(/\s+/)
      .filter(Boolean);
    return (
      words.some((word) => names.includes(word)) ||
      words.every((word) => names.some((name) => name.startsWith(word)))
    );
  });
}
