import { t } from "@sievelab/translations";
import { ListFilter } from "lucide-react";
import { accountApi, useAppSelector, useDocumentTitle } from "../store/index.ts";
import {
  Callout,
  EmptyState,
  Ledger,
  LedgerBody,
  LoadingOverlay,
  RetryButton,
  Spinner,
} from "../ui/index.ts";
import { AccountPagination } from "./account-pagination.tsx";
import { useAccountQuery } from "./account-query.ts";
import { accountScopes } from "./account-scopes.ts";
import styles from "./account-workspace-list.module.css";
import { WorkspaceCard } from "./workspace-card.tsx";

/** The saved workspaces of one of the account's lists, a page at a time. */
export function AccountWorkspaceList() {
  const query = useAccountQuery();
  const { scope, page, filterTags } = query;
  const { title, emptyMessage, icon } = accountScopes[scope];
  useDocumentTitle({
    title,
    description: "Your saved workspaces, with their titles, tags and privacy.",
  });
  const skip = !useAppSelector(({ user }) => user.signedIn);
  const { currentData, isFetching, isError, refetch } = accountApi.useGetUserDataQuery(query, {
    skip,
  });
  const items = currentData?.data ?? [];
  const isBusy = isFetching && !isError;

  return (
    <Ledger
      className={styles.list}
      title={t(title)}
      titleEnd={
        isBusy && currentData && <Spinner size="tiny" aria-label={t("Refreshing workspaces")} />
      }
    >
      <LedgerBody key={[scope, page, ...filterTags].join(" ")} aria-busy={isBusy}>
        {isError && items.length === 0 && (
          <EmptyState
            isError
            actions={<RetryButton variant="ghost" loading={isFetching} onRetry={refetch} />}
          >
            {t("Unable to load your account data.")}
          </EmptyState>
        )}
        {isError && items.length > 0 && (
          <Callout
            className={styles.problem}
            actions={<RetryButton variant="text" loading={isFetching} onRetry={refetch} />}
          >
            {t("Unable to refresh your account data. The entries below are still available.")}
          </Callout>
        )}
        <LoadingOverlay isVisible={isBusy && !currentData} />
        {currentData && !isError && items.length === 0 && (
          <EmptyState icon={filterTags.length ? ListFilter : icon}>
            {filterTags.length
              ? t("No workspaces match these tags. Try removing a filter in the sidebar.")
              : t(emptyMessage)}
          </EmptyState>
        )}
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
