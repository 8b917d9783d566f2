import type { LibraryEntry, LibraryPage, LibraryTexts, WorkspaceContent } from "@sievelab/schemas";
import { api, copiesOf } from "./api.ts";

/** What selects one list of the library. */
export interface LibraryQuery {
  /** "regex" or "text-pipeline"; absent for both. */
  workspaceType?: string;
  filterFlavors: string[];
  /** One of `LIBRARY_ORDERS`; the server passes over what it does not know. */
  orderBy: string;
  search: string;
}

/** The library's entries. */
export const libraryApi = api.injectEndpoints({
  endpoints: (build) => ({
    getInfiniteLibraryEntries: build.infiniteQuery<LibraryPage, LibraryQuery, string | null>({
      query: ({
        queryArg: { search, orderBy, filterFlavors, workspaceType },
        pageParam: cursor,
      }) => ({
        url: "/api/library",
        params: { cursor, search, orderBy, filterFlavors, workspaceType },
      }),
      infiniteQueryOptions: {
        initialPageParam: null,
        // A cursor that comes again would lead round in a circle.
        getNextPageParam: ({ hasMore, nextCursor }, _, __, cursors) =>
          hasMore && nextCursor !== null && !cursors.includes(nextCursor) ? nextCursor : undefined,
      },
      providesTags: (list) => [
        { type: "LibraryEntries", id: "LIST" },
        ...(list?.pages ?? [])
          .flatMap(({ data }) => data)
          .map(({ permalinkFragment: id }) => ({ type: "LibraryEntries" as const, id })),
      ],
    }),

    getLibraryEntry: build.query<LibraryEntry, { permalinkFragment: string }>({
      query: ({ permalinkFragment }) => `/api/library/details/${permalinkFragment}`,
      providesTags: (entry) => [{ type: "LibraryEntry", id: entry?.permalinkFragment ?? "LIST" }],
    }),

    submitLibraryEntry: build.mutation<
      { permalinkFragment: string },
      { body: { workspaceData: WorkspaceContent; libraryData: LibraryTexts; saveCode: string } }
    >({
      query: ({ body }) => ({ url: "/api/library", method: "POST", body }),
      invalidatesTags: (_, error) => (error ? [] : ["LibraryEntries", "UserData"]),
    }),

    deleteLibraryEntry: build.mutation<null, { permalinkFragment: string }>({
      query: ({ permalinkFragment }) => ({
        url: `/api/library/${permalinkFragment}`,
        method: "DELETE",
        // An earlier attempt may have succeeded, and its answer got lost.
        validateStatus: ({ ok, status }) => ok || status === 404,
      }),
      transformResponse: () => null,
      invalidatesTags: (_, error, { permalinkFragment }) =>
        error ? [] : copiesOf(permalinkFragment),
    }),
  }),
});
