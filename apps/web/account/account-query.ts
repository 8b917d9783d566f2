import { useParams, useSearchParams } from "react-router";
import { isLibraryScope, LibraryScope } from "../page/index.ts";

/** What the account's address asks for. */
export interface AccountQuery {
  scope: LibraryScope;
  /** From 1. */
  page: number;
  filterTags: string[];
}

/** Reads the list that an address names. */
export function readAccountQuery(scope: LibraryScope, query: URLSearchParams): AccountQuery {
  const page = Number(query.get("page"));
  return {
    scope,
    page: Number.isSafeInteger(page) ? Math.max(page, 1) : 1,
    filterTags: query.getAll("filterTags"),
  };
}

/** The list that the page shows. */
export function useAccountQuery(): AccountQuery {
  const { scope } = useParams();
  const [query] = useSearchParams();
  return readAccountQuery(isLibraryScope(scope) ? scope : LibraryScope.MINE, query);
}
