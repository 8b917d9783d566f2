import { createApi, fetchBaseQuery } from "@reduxjs/toolkit/query/react";
import { buildQueryString } from "@sievelab/shared";
import { getDesktopRuntime } from "../../page/index.ts";
import type { RootState } from "../root-state.ts";

/** The shell ends a request when its server is silent: only there one sees whether anything still comes. */
const send = fetchBaseQuery({ paramsSerializer: buildQueryString });

/**
 * Sends a request. When the server has ended the user's session, they sign in again first, and what they
 * wanted goes on; nobody else sends it for them.
 */
const sendInSession: typeof send = async (request, context, options) => {
  const result = await send(request, context, options);
  const { user } = context.getState() as RootState;
  if (result.error?.status !== 401 || !user.signedIn) return result;
  const access = await getDesktopRuntime()
    .refreshAccess()
    .catch(() => null);
  return access?.account?.userId === user.userId ? send(request, context, options) : result;
};

/**
 * The page's way to the backend, with a cache of what it has answered. The files beside this one add
 * the endpoints. The shell passes the requests on and adds the account's cookies.
 */
export const api = createApi({
  reducerPath: "api",
  baseQuery: sendInSession,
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
