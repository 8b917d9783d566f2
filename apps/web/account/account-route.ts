import { type RouteObject, redirect } from "react-router";
import { LibraryScope } from "../page/index.ts";
import type { RouteHandle } from "../store/index.ts";

const showOwnWorkspaces = () => redirect(`/account/${LibraryScope.MINE}`);

/** The page with the user's saved workspaces. Only for who is signed in. */
export const accountRoute: RouteObject = {
  path: "account",
  handle: { routeId: "account", rightSidebar: false } satisfies RouteHandle,
  children: [
    { path: ":scope", lazy: () => import("./account-page.tsx") },
    { index: true, loader: showOwnWorkspaces },
    { path: "*", loader: showOwnWorkspaces },
  ],
};
