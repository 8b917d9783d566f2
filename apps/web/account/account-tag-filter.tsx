/*
 * Lets the user narrow the workspace list by tags, with the address as the only place where the
 * choice is kept. Choosing tags navigates, the new address comes back through useAccountQuery, and
 * the workspace list reads the same query.
 */
import { buildQueryString } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { useNavigate, useSearchParams } from "react-router";
import { trackEvent } from "../page/index.ts";
import { accountApi, useAppSelector } from "../store/index.ts";
import { Button, QueryState, Section, Spinner, TagInput } from "../ui/index.ts";
import { useAccountQuery } from "./account-query.ts";
import styles from "./account-sidebar.module.css";

/** Limits the list to workspaces that have all of the chosen tags. */
export function AccountTagFilter() {
  const skip = !useAppSelector(({ user }) => user.signedIn);
  const tags = accountApi.useGetAllTagsQuery(undefined, { skip });
  const { filterTags } = useAccountQuery();
  const [query] = useSearchParams();
  const navigate = useNavigate();

  // Takes the whole new selection, not a single change; an empty one removes the filter. Other
  // parameters stay: clearing ?page=2&filterTags=d&x=1 leaves ?x=1.
  function choose(chosen: string[]): void {
    trackEvent("account.filtered", { filter: "tags", active: chosen.length > 0 });
    // Another filter has other pages.
    void navigate({ search: buildQueryString({ filterTags: chosen, page: null }, query) });
  }

  // An error wins over loading, so the message stays in place while the tags are being asked for
  // again.
  if (tags.isLoading && !tags.error) {
    return (
      <Section header={t("Tags")}>
        <Spinner size="tiny" />
      </Section>
    );
  }
  return (
    <Section header={t("Tags")}>
      <div className={styles.tags}>
        {tags.error ? (
          <QueryState hasContent query={tags} problem={t("Unable to load tags.")} />
        ) : (
          <>
            <TagInput
              availableTags={tags.data?.tags ?? []}
              value={filterTags}
              onValueChange={choose}
            />
            {filterTags.length > 0 && (
              <Button variant="text" text={t("Clear filters")} onClick={() => choose([])} />
            )}
          </>
        )}
      </div>
    </Section>
  );
}
