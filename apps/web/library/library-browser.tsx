import { t } from "@sievelab/translations";
import { Search } from "lucide-react";
import { useEffect } from "react";
import { useSearchParams } from "react-router";
import { libraryApi } from "../store/index.ts";
import {
  Button,
  Callout,
  EmptyState,
  Ledger,
  LedgerBody,
  LoadingOverlay,
  pageIcons,
  RetryButton,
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
  const [parameters] = useSearchParams();
  const query = parseLibraryQuery(parameters);
  const list = libraryApi.useGetInfiniteLibraryEntriesInfiniteQuery(query, { skip: isDeferred });
  const { isFetching, isFetchingNextPage, isFetchNextPageError, hasNextPage, isError } = list;
  const isLoading = isDeferred || (isFetching && !list.currentData);
  // Until another list is there, the one before stays in sight, and covered.
  const shown = isLoading ? list.data : list.currentData;
  const entries = shown?.pages.flatMap(({ data }) => data) ?? [];
  const retry = () => void (isFetchNextPageError ? list.fetchNextPage() : list.refetch());

  const fetchesMore = hasNextPage && !isFetching && !isError;
  const { container, target } = useNearness(fetchesMore, list.fetchNextPage);
  const url = createLibraryUrl(query);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list is read from its top
  useEffect(() => {
    container.current?.scrollTo(0, 0);
  }, [container, url]);

  const isFiltered = Boolean(query.search || query.workspaceType || query.filterFlavors.length);
  return (
    <Ledger
      className={styles.library}
      title={t("Community Library")}
      titleEnd={<HowToContribute />}
      headerEnd={<LibrarySearch disabled={isDeferred} />}
    >
      <LedgerBody ref={container} aria-busy={isLoading || isFetchingNextPage}>
        <LoadingOverlay isVisible={isLoading} />
        {isError && entries.length === 0 && (
          <EmptyState
            isError
            actions={<RetryButton variant="ghost" loading={isFetching} onRetry={retry} />}
          >
            {t("Unable to load the library.")}
          </EmptyState>
        )}
        {list.currentData && !isError && entries.length === 0 && (
          <EmptyState icon={isFiltered ? Search : pageIcons.library}>
            {isFiltered
              ? t("No matching entries. Try another search or change the filters.")
              : t("No entries have been published to the library yet.")}
          </EmptyState>
        )}
        <ul>
          {entries.map((entry) => (
            <LibraryListItem key={entry.permalinkFragment} entry={entry} />
          ))}
        </ul>
        {isError && entries.length > 0 && (
          <Callout
            className={styles.end}
            actions={<RetryButton variant="text" loading={isFetching} onRetry={retry} />}
          >
            {t("Unable to load Community Library entries.")}
          </Callout>
        )}
        {fetchesMore && (
          <div ref={target} className={styles.end}>
            <Button color="primary" text={t("Load More")} onClick={() => list.fetchNextPage()} />
          </div>
        )}
        {isFetchingNextPage && (
          <p role="status" className={styles.end}>
            <Spinner size="tiny" aria-hidden />
            {t("Loading more entries...")}
          </p>
        )}
      </LedgerBody>
    </Ledger>
  );
}
