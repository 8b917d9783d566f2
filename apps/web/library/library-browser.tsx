/*
 * Draws the list that the address names and adds pages as the reader nears its end. The query is
 * parsed from the address on each render, handed to the infinite query, and written back as a
 * normalised URL that tells when another list has begun. While the list is deferred no request is
 * made and an overlay covers it. A further page comes through useNearness or through the button,
 * and both lead to fetchNextPage.
 */
import { t } from "@sievelab/translations";
import { Search } from "lucide-react";
import { useEffect } from "react";
import { useSearchParams } from "react-router";
import { useKeyboardAtStart } from "../shortcuts/index.ts";
import { libraryApi } from "../store/index.ts";
import {
  Button,
  EmptyState,
  Ledger,
  LedgerBody,
  LoadingOverlay,
  pageIcons,
  QueryState,
  Spinner,
} from "../ui/index.ts";
import { HowToContribute } from "./how-to-contribute.tsx";
import { LibraryListItem } from "./library-list-item.tsx";
import styles from "./library-page.module.css";
import { createLibraryUrl, parseLibraryQuery } from "./library-query.ts";
import { LibrarySearch } from "./library-search.tsx";
import { useNearness } from "./use-nearness.ts";

/** Searches the library and lists what it has, page after page. A deferred list is not fetched yet. */
export function LibraryBrowser({ isDeferred }: { isDeferred: boolean }) {
  useKeyboardAtStart();
  const [parameters] = useSearchParams();
  const query = parseLibraryQuery(parameters);
  const list = libraryApi.useGetInfiniteLibraryEntriesInfiniteQuery(query, { skip: isDeferred });
  const { error, isFetching, isFetchingNextPage, isFetchNextPageError, hasNextPage } = list;
  // Going from search=old to search=dates empties currentData while data still holds the entries
  // for old, so those are shown and marked busy. A refetch of the same list keeps its currentData
  // and does not count as loading.
  const isLoading = isDeferred || (isFetching && !list.currentData && !error);
  // Until another list is there, the one before stays in sight, and covered.
  const shown = isLoading ? list.data : list.currentData;
  const entries = shown?.pages.flatMap(({ data }) => data) ?? [];
  const hasEntries = entries.length > 0;

  // A fetch under way blocks a second one. An error blocks it too, or a failed page would be asked
  // for again as long as the end is in sight; the retry then goes through QueryState. If only the
  // next page failed, that retry is fetchNextPage, so it asks for the missing page rather than for
  // the list anew.
  const fetchesMore = hasNextPage && !isFetching && !error;
  const { container, target } = useNearness(fetchesMore, list.fetchNextPage);
  // Two spellings of one list, such as the same flavours in another order, give the same string
  // here and so do not move the scroll position.
  const url = createLibraryUrl(query);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list is read from its top
  useEffect(() => {
    container.current?.scrollTo(0, 0);
  }, [container, url]);

  // The order is left out, as it cannot make a list empty. Only with one of these three does the
  // advice to change search or filters make sense.
  const isFiltered = Boolean(query.search || query.workspaceType || query.filterFlavors.length);
  return (
    <Ledger
      className={styles.library}
      title={t("Community Library")}
      titleEnd={<HowToContribute />}
      headerEnd={<LibrarySearch disabled={isDeferred} />}
    >
      <LedgerBody ref={container} aria-busy={isLoading || isFetchingNextPage}>
        {isDeferred && <LoadingOverlay isVisible />}
        <ul>
          {entries.map((entry) => (
            <LibraryListItem key={entry.permalinkFragment} entry={entry} />
          ))}
        </ul>
        <QueryState
          query={isFetchNextPageError ? { ...list, refetch: list.fetchNextPage } : list}
          hasContent={hasEntries}
          className={styles.end}
          problem={
            hasEntries
              ? t("Unable to load Community Library entries.")
              : t("Unable to load the library.")
          }
        >
          {!hasEntries && (
            <EmptyState icon={isFiltered ? Search : pageIcons.library}>
              {isFiltered
                ? t("No matching entries. Try another search or change the filters.")
                : t("No entries have been published to the library yet.")}
            </EmptyState>
          )}
        </QueryState>
        {fetchesMore && (
          <div ref={target} className={styles.end}>
            <Button color="primary" text={t("Load More")} onClick={() => list.fetchNextPage()} />
          </div>
        )}
        {isFetchingNextPage && !error && (
          <p role="status" className={styles.end}>
            <Spinner size="tiny" aria-hidden />
            {t("Loading more entries...")}
          </p>
        )}
      </LedgerBody>
    </Ledger>
  );
}
