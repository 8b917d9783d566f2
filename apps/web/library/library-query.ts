import { buildQueryString } from "@sievelab/shared";
import { useLocation, useNavigation } from "react-router";
import type { LibraryQuery } from "../store/index.ts";

/** The order of a list that names none. */
const DEFAULT_ORDER = "HIGHEST_SCORE";

/** Reads the list that an address names. The server judges what it does not know. */
export function parseLibraryQuery(query: URLSearchParams): LibraryQuery {
  const workspaceType = query.get("workspaceType") ?? undefined;
  return {
    workspaceType,
    // A pipeline has no flavour of its own.
    filterFlavors: workspaceType === "text-pipeline" ? [] : query.getAll("filterFlavors"),
    orderBy: query.get("orderBy") ?? DEFAULT_ORDER,
    search: query.get("search") ?? "",
  };
}

/** Writes the address of a list, the same for each way to say the same. */
export function createLibraryUrl({
  workspaceType,
  filterFlavors,
  orderBy,
  search,
}: LibraryQuery): string {
  const isPipeline = workspaceType === "text-pipeline";
  // Without a search nothing is more relevant than the rest.
  const order = orderBy === "RELEVANCE" && search === "" ? DEFAULT_ORDER : orderBy;
  const query = buildQueryString({
    workspaceType,
    filterFlavors: isPipeline ? [] : [...new Set(filterFlavors)].sort(),
    orderBy: order === DEFAULT_ORDER ? null : order,
    search: search || null,
  });
  return query ? `/library?${query}` : "/library";
}

/** The list for another search text: a first search is best ordered by how well it fits. */
export function changeSearch(query: LibraryQuery, search: string): LibraryQuery {
  const isFirst = query.search === "" && search !== "";
  return { ...query, search, orderBy: isFirst ? "RELEVANCE" : query.orderBy };
}

/**
 * The list that the user asked for last, which may still be on its way: the next filter goes on from
 * there. `isEntry` tells that they have opened an entry over it.
 */
export function useWantedQuery(): { query: LibraryQuery; isEntry: boolean } {
  const present = useLocation();
  const { pathname, search } = useNavigation().location ?? present;
  return {
    query: parseLibraryQuery(new URLSearchParams(search)),
    isEntry: pathname !== "/library",
  };
}
