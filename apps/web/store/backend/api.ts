import { createApi, fetchBaseQuery } from "@reduxjs/toolkit/query/react";
import { buildQueryString } from "@sievelab/shared";

/** How long a request may take, in milliseconds. */
const REQUEST_LIMIT = 15_000;

/**
 * The page's way to the backend, with a cache of what it has answered. The files beside this one add
 * the endpoints. The shell passes the requests on and adds the account's cookies.
 */
export const api = createApi({
  reducerPath: "api",
  baseQuery: fetchBaseQuery({ timeout: REQUEST_LIMIT, paramsSerializer: buildQueryString }),
  tagTypes: [
    "Workspace",
    "UserData",
    "UserTags",
    "LibraryEntries",
    "LibraryEntry",
    "QuizTasks",
    "QuizStatistics",
    "AssistantUsage",
  ],
  endpoints: () => ({}),
});

/** Names every cached copy of a workspace, wherever the page shows it. */
export const copiesOf = (permalinkFragment: string) =>
  (["Workspace", "UserData", "LibraryEntries", "LibraryEntry"] as const).map((type) => ({
    type,
    id: permalinkFragment,
  }));
