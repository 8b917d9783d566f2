/*
 * Starts the account page's requests while the router is still moving to it, then renders the
 * sidebar beside the list. The loader sends an unknown scope to the user's own list and asks for
 * nothing when nobody is signed in. The components read the same requests from the store through
 * their hooks.
 */
import { type LoaderFunctionArgs, redirect } from "react-router";
import { PageLayout } from "../frame/index.ts";
import { isLibraryScope, LibraryScope } from "../page/index.ts";
import { accountApi, getRouterStore, loadAhead } from "../store/index.ts";
import { readAccountQuery } from "./account-query.ts";
import { AccountSidebar } from "./account-sidebar.tsx";
import { AccountWorkspaceList } from "./account-workspace-list.tsx";

export async function loader({ context, params: { scope }, request }: LoaderFunctionArgs) {
  if (!isLibraryScope(scope)) return redirect(`/account/${LibraryScope.MINE}`);
  const { dispatch, getState } = getRouterStore(context);
  if (!getState().user.signedIn) return null;
  const { getUserData, getAllTags } = accountApi.endpoints;
  // The list uses the same reader for its hook, so both build equal arguments and share one cache
  // entry.
  const query = readAccountQuery(scope, new URL(request.url).searchParams);
  const options = { subscribe: false };
  return loadAhead(
    // Other tabs save and delete, too.
    dispatch(getUserData.initiate(query, { ...options, forceRefetch: true })),
    dispatch(getAllTags.initiate(undefined, options)),
  );
}

/** The user's saved workspaces, and the account itself. */
export function Component() {
  return (
    <PageLayout sidebar={<AccountSidebar />}>
      <AccountWorkspaceList />
    </PageLayout>
  );
}
