import type { fetchBaseQuery, TypedMutationOnQueryStarted } from "@reduxjs/toolkit/query";
import type {
  AccountHistoryItem,
  LibraryEntry,
  LibraryTexts,
  SavedWorkspace,
  Vote,
} from "@sievelab/schemas";
import { accountApi } from "./account-endpoints.ts";
import { api, copiesOf } from "./api.ts";
import { libraryApi } from "./library-endpoints.ts";
import { workspaceApi } from "./workspace-endpoints.ts";

/** Changes some details of a saved workspace. */
interface Change<Details> {
  permalinkFragment: string;
  body: Details;
}

/** How a change shows in the cached copies of a workspace; kinds that are left out stay as they are. */
interface Recipes {
  workspace?: (copy: SavedWorkspace) => void;
  account?: (copy: AccountHistoryItem) => void;
  library?: (copy: LibraryEntry) => void;
}

type ShowAtOnce<Details> = TypedMutationOnQueryStarted<
  null,
  Change<Details>,
  ReturnType<typeof fetchBaseQuery>,
  "api"
>;

/** Changes every cached copy before the backend has answered, and takes that back when it refuses. */
function showAtOnce<Details>(createRecipes: (details: Details) => Recipes): ShowAtOnce<Details> {
  return async ({ permalinkFragment, body }, { dispatch, getState, queryFulfilled }) => {
    const { workspace, account, library } = createRecipes(body);
    const isMeant = (copy: { permalinkFragment: string }) =>
      copy.permalinkFragment === permalinkFragment;
    const cached = api.util.selectInvalidatedBy(getState(), copiesOf(permalinkFragment));
    const patches = cached.flatMap(({ endpointName, originalArgs }) => {
      if (endpointName === "getWorkspace" && workspace) {
        const { updateQueryData } = workspaceApi.util;
        return dispatch(updateQueryData("getWorkspace", originalArgs, workspace));
      }
      if (endpointName === "getUserData" && account) {
        const { updateQueryData } = accountApi.util;
        return dispatch(
          updateQueryData("getUserData", originalArgs, ({ data }) => {
            data.filter(isMeant).forEach(account);
          }),
        );
      }
      if (endpointName === "getLibraryEntry" && library) {
        const { updateQueryData } = libraryApi.util;
        return dispatch(updateQueryData("getLibraryEntry", originalArgs, library));
      }
      if (endpointName === "getInfiniteLibraryEntries" && library) {
        const { updateQueryData } = libraryApi.util;
        return dispatch(
          updateQueryData("getInfiniteLibraryEntries", originalArgs, ({ pages }) => {
            for (const { data } of pages) data.filter(isMeant).forEach(library);
          }),
        );
      }
      return [];
    });
    try {
      await queryFulfilled;
    } catch {
      for (const patch of patches) patch.undo();
    }
  };
}

/** Writes details over those of the same names. */
const assign = (details: object) => (copy: object) => {
  Object.assign(copy, details);
};

/** Shows details in the account's lists and in the open workspace. */
const showForOwner = (details: object): Recipes => ({
  workspace: assign(details),
  account: assign(details),
});

/** Counts a vote in place of the one before. */
export function countVote(entry: LibraryEntry, vote: Vote): void {
  if (entry.userVote > 0) entry.upvotes--;
  if (entry.userVote < 0) entry.downvotes--;
  if (vote > 0) entry.upvotes++;
  if (vote < 0) entry.downvotes++;
  entry.userVote = vote;
}

/** Makes the request that sends details to an address of the workspace. */
const change =
  (method: string, getUrl: (id: string) => string) =>
  ({ permalinkFragment, body }: Change<unknown>) => ({
    url: getUrl(permalinkFragment),
    method,
    body,
  });

/** The requests whose changes the page shows without waiting for the backend. */
export const detailsApi = api.injectEndpoints({
  endpoints: (build) => ({
    favoriteWorkspace: build.mutation<null, Change<{ isFavorite: boolean }>>({
      query: change("PUT", (id) => `/api/user/favorite/${id}`),
      onQueryStarted: showAtOnce((details) => ({
        ...showForOwner(details),
        library: assign(details),
      })),
      // A list of favourites has one entry more or less.
      invalidatesTags: (_, error, { permalinkFragment }) =>
        error ? [] : [{ type: "UserData", id: "LIST" }, ...copiesOf(permalinkFragment)],
    }),

    privateWorkspace: build.mutation<null, Change<{ isPrivate: boolean }>>({
      query: change("PUT", (id) => `/api/user/history/${id}/private`),
      onQueryStarted: showAtOnce(showForOwner),
    }),

    lockWorkspace: build.mutation<null, Change<{ isLocked: boolean }>>({
      query: change("PUT", (id) => `/api/user/history/${id}/lock`),
      onQueryStarted: showAtOnce(showForOwner),
    }),

    setWorkspaceTitle: build.mutation<null, Change<{ title: string }>>({
      query: change("PUT", (id) => `/api/user/history/${id}/title`),
      onQueryStarted: showAtOnce(showForOwner),
    }),

    /** `known` are the tags that the user saw when they began: those of other windows stay. */
    setWorkspaceTags: build.mutation<null, Change<{ tags: string[] }> & { known?: string[] }>({
      query: ({ permalinkFragment: id, body, known }) => ({
        url: `/api/user/history/${id}/tags`,
        method: "PUT",
        body: { ...body, known },
      }),
      onQueryStarted: showAtOnce(showForOwner),
      invalidatesTags: (_, error, { permalinkFragment: id }) =>
        error ? [] : ["UserTags", { type: "UserData", id }],
    }),

    /** What is left out stays as it is, also where another window has changed it. */
    updateLibraryEntry: build.mutation<null, Change<Partial<LibraryTexts>>>({
      query: change("PATCH", (id) => `/api/library/${id}`),
      onQueryStarted: showAtOnce((texts) => ({
        workspace(copy) {
          copy.libraryTitle = texts.title ?? copy.libraryTitle;
          copy.libraryDescription = texts.description ?? copy.libraryDescription;
          if (texts.author !== undefined) copy.libraryAuthor = texts.author;
        },
      })),
      invalidatesTags: (_, error, { permalinkFragment: id }) =>
        error
          ? []
          : [
              { type: "LibraryEntries", id },
              { type: "LibraryEntry", id },
              { type: "UserData", id },
            ],
    }),

    voteLibraryEntry: build.mutation<null, Change<{ vote: Vote }>>({
      query: change("POST", (id) => `/api/library/${id}/vote`),
      onQueryStarted: showAtOnce(({ vote }) => ({ library: (entry) => countVote(entry, vote) })),
      invalidatesTags: (_, error, { permalinkFragment: id }) =>
        error
          ? []
          : [
              { type: "LibraryEntries", id },
              { type: "LibraryEntry", id },
            ],
    }),

    starLibraryEntry: build.mutation<null, Change<{ isStarred: boolean }>>({
      query: change("POST", (id) => `/api/library/${id}/star`),
      onQueryStarted: showAtOnce((details) => ({ library: assign(details) })),
    }),
  }),
});
