/*
 * Adds the requests about the signed-in user's account to the shared API. The queries for history
 * and tags label their cached answers, so that a mutation which invalidates those labels has them
 * fetched again; the mutations here invalidate none.
 */
import type { AccountHistoryPage } from "@sievelab/schemas";
import type { LibraryScope } from "../../page/index.ts";
import type { Settings } from "../settings/settings.ts";
import { api } from "./api.ts";

/** What belongs to the signed-in user. */
export const accountApi = api.injectEndpoints({
  endpoints: (build) => ({
    getUserData: build.query<
      AccountHistoryPage,
      { scope: LibraryScope; page: number; filterTags: string[] }
    >({
      // Scope, page and filter tags together are the cache key, so each combination keeps an
      // answer of its own.
      query: ({ scope, page, filterTags }) => ({
        url: `/api/user/history/${scope}/${page}`,
        params: { filterTags },
      }),
      // A failed or empty answer still provides "LIST"; entries "a" and "b" add a label each.
      providesTags: (history) => [
        { type: "UserData", id: "LIST" },
        ...(history?.data ?? []).map(({ permalinkFragment: id }) => ({
          type: "UserData" as const,
          id,
        })),
      ],
    }),

    getAllTags: build.query<{ tags: string[] }, void>({
      query: () => "/api/user/tags",
      providesTags: ["UserTags"],
    }),

    getSettings: build.query<Partial<Settings>, void>({ query: () => "/api/user/settings" }),
    saveSettings: build.mutation<null, { body: Partial<Settings> }>({
      query: ({ body }) => ({ url: "/api/user/settings", method: "PUT", body }),
    }),

    /** Whoever has sent it leaves the page: nothing of the account can be asked for any more. */
    deleteAccount: build.mutation<null, void>({
      query: () => ({ url: "/api/user", method: "DELETE" }),
    }),
  }),
});
