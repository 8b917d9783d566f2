/*
 * Draws the tokens of one flavour as a list and follows two values shared across the page: the
 * search text and the open entry. The search text decides what the header holds, a category select
 * while it is null and a search field otherwise. Category and term then pass through one filter,
 * whose result gives both the rows and the count. A click on a row stores the entry in the shared
 * value, which turns the panel inert while the popover beside it is open.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { useLayoutEffect, useRef, useState } from "react";
import { SyntaxKeyword } from "../../explanation/index.ts";
import { trackEvent, usePageValue } from "../../page/index.ts";
import { NavButton } from "../../ui/index.ts";
import { type QuickrefCategory, quickrefEntries } from "../content/categories.ts";
import type { QuickrefEntry } from "../content/entry.ts";
import { openReferenceEntry, referenceSearch } from "../reference-view.ts";
import { CategorySelect, getOfferedCategories } from "./category-select.tsx";
import { filterQuickrefEntries } from "./filter-entries.ts";
import { QuickrefItemPopover } from "./item-popover.tsx";
import styles from "./quickref.module.css";
import { ReferenceSearch } from "./reference-search.tsx";

// A token may stand in a list twice, so only its place tells an entry apart.
const places = new Map(quickrefEntries.ALL_TOKENS.map((entry, place) => [entry, place]));

/** The tokens of a flavour by category or by search, each with a sheet that explains it. */
export function Quickref({ flavor }: { flavor: RegexFlavor }) {
  const search = usePageValue(referenceSearch);
  const isSheetOpen = usePageValue(openReferenceEntry) !== null;
  const [chosen, setChosen] = useState<QuickrefCategory>("COMMON_TOKENS");
  const offered = getOfferedCategories(flavor);
  // The choice is masked here, never overwritten: with "GENERAL_TOKENS" chosen, a flavour that
  // lacks it shows all tokens, and a flavour that has it again brings the choice back. An open
  // search covers all tokens for the same reason.
  const category = search === null && offered.includes(chosen) ? chosen : "ALL_TOKENS";
  // Null and a blank search both give an empty term; the header alone tells them apart.
  const term = search?.trim() ?? "";
  const entries = filterQuickrefEntries(quickrefEntries[category], term, flavor);

  const list = useRef<HTMLUListElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another category starts at its top
  useLayoutEffect(() => {
    // Typing leaves the category at "ALL_TOKENS", so the list keeps its scroll position between
    // keystrokes.
    list.current?.scrollTo(0, 0);
  }, [category]);

  function openEntry(entry: QuickrefEntry): void {
    trackEvent("quickref.item_opened", { category, from_search: term !== "" });
    // The flavour goes along so that a later change of flavour can be noticed and the sheet
    // closed.
    openReferenceEntry.set({ entry, flavor });
  }

  return (
    <>
      <div className={styles.panel} inert={isSheetOpen}>
        <header className={styles.header}>
          {search === null ? (
            // Made anew: a select whose chosen option goes away would choose another by itself.
            <CategorySelect
              key={flavor}
              offered={offered}
              value={category}
              onValueChange={setChosen}
            />
          ) : (
            <ReferenceSearch value={search} />
          )}
          <span role="status" className={styles.count}>
            {entries.length === 1 ? t("1 token") : t("{1} tokens", entries.length)}
          </span>
        </header>
        {entries.length === 0 && (
          <p className={styles.nothing}>
            {t("No quick reference items match your search. Try another term or clear the search.")}
          </p>
        )}
        <ul ref={list} className={styles.list}>
          {entries.map((entry) => (
            <li key={places.get(entry)}>
              <NavButton
                className={styles.row}
                endAdornment={<SyntaxKeyword>{entry.token}</SyntaxKeyword>}
                onClick={() => openEntry(entry)}
              >
                {t(entry.title)}
              </NavButton>
            </li>
          ))}
        </ul>
      </div>
      <QuickrefItemPopover />
    </>
  );
}
