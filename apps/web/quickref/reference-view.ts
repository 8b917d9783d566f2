import type { RegexFlavor } from "@sievelab/regex-parser";
import { createPageValue } from "../page/index.ts";
import type { QuickrefEntry } from "./content/entry.ts";

/** The search as typed; null while the categories stand in its place. */
export const referenceSearch = createPageValue<string | null>(null);

let isFocusWanted = false;

/** Opens the search; its field takes the focus as soon as it is there. */
export function openReferenceSearch(): void {
  isFocusWanted = true;
  referenceSearch.set("");
}

/** Tells a new field whether the user has just opened it: it is also made anew with its page. */
export function takeSearchFocus(): boolean {
  const isWanted = isFocusWanted;
  isFocusWanted = false;
  return isWanted;
}

/** The entry whose sheet is open, and the flavour for which it was opened. */
export const openReferenceEntry = createPageValue<{
  entry: QuickrefEntry;
  flavor: RegexFlavor;
} | null>(null);

/** The id of the search field, which the button that opens it names. */
export const REFERENCE_SEARCH_ID = "quickref-search";
