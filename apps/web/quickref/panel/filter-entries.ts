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
  // What some write with a hyphen others write as one word, or as two.
  const spellings = ["-", "", " "].map((mark) => wanted.replace(/(?<=\p{L}{2})-/gu, mark));
  const names = [...new Set(spellings)];
  const finders = [hasWords, isNamed].flatMap((isFound) =>
    names.map((name) => (entry: QuickrefEntry) => isFound(entry, name)),
  );
  // One or two letters of the alphabet stand in almost every text.
  if (!/^[\x20-\x7E]{0,2}$/.test(term)) {
    finders.push(
      ({ title, alsoCalled = [] }) => speaksOf(term, [title, ...alsoCalled]),
      (entry) => speaksOf(term, [entry.title, ...getParagraphs(entry, flavor)]),
    );
  }
  return [...new Set(finders.flatMap((isFound) => offered.filter(isFound)))];
}

const speaksOf = (term: string, texts: readonly TextKey[]): boolean =>
  matchesQuery(term, texts.map(getTranslation).join(" "));

/** Whether an entry has the words as they are: who looks for a star does not mean the start. */
function hasWords({ title, keywords }: QuickrefEntry, term: string): boolean {
  const names = `${t(title)} ${keywords}`.toLowerCase().split(/[\s,;:()]+/);
  return term.split(/\s+/).every((word) => names.includes(word));
}

function isNamed({ token, title, keywords }: QuickrefEntry, term: string): boolean {
  if (token.toLowerCase().includes(term) || t(title).toLowerCase().includes(term)) return true;
  const names = keywords.toLowerCase().split(" ");
  const words = term.split(/\s+/).filter(Boolean);
  return (
    words.some((word) => names.includes(word)) ||
    words.every((word) => names.some((name) => name.startsWith(word)))
  );
}
