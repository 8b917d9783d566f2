/*
 * Shows one page of the chosen list as cards, with the page links below. Scope, page and tags come
 * from the address, and the request made from them supplies both the items and the number of
 * pages. Loading, failure and an empty list are told apart from that one request's state.
 */
import { t } from "@sievelab/translations";
import { ListFilter } from "lucide-react";
import { useKeyboardAtStart } from "../shortcuts/index.ts";
import { accountApi, useAppSelector, useDocumentTitle } from "../store/index.ts";
import { EmptyState, Ledger, LedgerBody, QueryState, Spinner } from "../ui/index.ts";
import { AccountPagination } from "./account-pagination.tsx";
import { useAccountQuery } from "./account-query.ts";
import { accountScopes } from "./account-scopes.ts";
import styles from "./account-workspace-list.module.css";
import { WorkspaceCard } from "./workspace-card.tsx";

/** The saved workspaces of one of the account's lists, a page at a time. */
export function AccountWorkspaceList() {
  useKeyboardAtStart();
  const query = useAccountQuery();
  const { scope, page, filterTags } = query;
  const { title, emptyMessage, icon } = accountScopes[scope];
  useDocumentTitle({
    title,
    description: "Your saved workspaces, with their titles, tags and privacy.",
  });
  // Without a signed-in user no request is made, as in the page's loader.
  const skip = !useAppSelector(({ user }) => user.signedIn);
  const workspaces = accountApi.useGetUserDataQuery(query, { skip, refetchOnFocus: true });
  // Undefined while another list, page or filter is loading, where data would still hold the
  // former one. Cards of one list therefore never appear under the title of another.
  const { currentData } = workspaces;
  const items = currentData?.data ?? [];
  const hasItems = items.length > 0;
  // Stays false while there is an error, even if a new request is under way. The small spinner
  // also needs currentData, so it marks a refresh and not a first load.
  const isBusy = workspaces.isFetching && !workspaces.error;

  // The body's key joins scope, page and tags, so a change in one of them mounts a new body, while
  // a refresh of the same list keeps it.
  return (
    <Ledger
      className={styles.list}
      title={t(title)}
      titleEnd={
        isBusy && currentData && <Spinner size="tiny" aria-label={t("Refreshing workspaces")} />
      }
    >
      <LedgerBody
        key={[scope, page, ...filterTags].join(" ")}
        role="region"
        aria-label={t(title)}
        aria-busy={isBusy}
        tabIndex={-1}
        data-page-start
      >
        <QueryState
          query={workspaces}
          hasContent={hasItems}
          className={styles.problem}
          problem={
            hasItems
              ? t("Unable to refresh your account data. The entries below are still available.")
              : t("Unable to load your account data.")
          }
        >
          {!hasItems && (
            <EmptyState icon={filterTags.length ? ListFilter : icon}>
              {filterTags.length
                ? t("No workspaces match these tags. Try removing a filter in the sidebar.")
                : t(emptyMessage)}
            </EmptyState>
          )}
        </QueryState>
        <ul>
          {items.map((item) => (
            <WorkspaceCard key={`${scope} ${item.permalinkFragment}`} item={item} />
          ))}
        </ul>
        {currentData && <AccountPagination pages={currentData.pages} currentPage={page} />}
      </LedgerBody>
    </Ledger>
  );
}
