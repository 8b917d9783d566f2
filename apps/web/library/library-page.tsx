/*
 * Puts together the library page from filters, list and delete dialog, and fetches the list ahead
 * when the address names no entry. The loader and the browser read the address with the same
 * function, so they ask for the same query and the list loaded ahead is found in the cache.
 */
import { useState } from "react";
import { type LoaderFunctionArgs, useParams } from "react-router";
import { PageLayout } from "../frame/index.ts";
import { getRouterStore, libraryApi, loadAhead, useDocumentTitle } from "../store/index.ts";
import { DeleteLibraryEntryDialog } from "./delete-library-entry-dialog.tsx";
import { LibraryBrowser } from "./library-browser.tsx";
import { LibraryFilters } from "./library-filters.tsx";
import { parseLibraryQuery } from "./library-query.ts";
import { libraryPageDescription, libraryPageTitle } from "./page-texts.ts";

export async function loader({ context, params, request }: LoaderFunctionArgs): Promise<null> {
  // With an entry in the address the list is not fetched ahead. If the visit began there, the
  // browser asks for it once the entry is closed.
  if (params.libraryId) return null;
  const query = parseLibraryQuery(new URL(request.url).searchParams);
  const { getInfiniteLibraryEntries } = libraryApi.endpoints;
  const { dispatch } = getRouterStore(context);
  return loadAhead(dispatch(getInfiniteLibraryEntries.initiate(query, { subscribe: false })));
}

/** The community's library. All that it shows follows from its address. */
export function Component() {
  const hasEntry = useParams().libraryId !== undefined;
  // Who comes for one entry gets the list when they have closed it.
  const [isDeferred, setIsDeferred] = useState(hasEntry);
  // Set while rendering and not in an effect, so React starts over before the children are drawn
  // with the old value. It does not turn true again: an entry opened from the list later leaves
  // that list in place.
  if (isDeferred && !hasEntry) setIsDeferred(false);
  useDocumentTitle({
    title: libraryPageTitle,
    description: libraryPageDescription,
    enabled: !hasEntry,
  });
  return (
    <PageLayout sidebar={<LibraryFilters />}>
      <LibraryBrowser isDeferred={isDeferred} />
      <DeleteLibraryEntryDialog />
    </PageLayout>
  );
}
