import { type RouteObject, redirect } from "react-router";
import { LibraryScope } from "../page/index.ts";
import type { RouteHandle } from "../store/index.ts";

/** The page with the user's saved workspaces. Only for who is signed in. */
export const accountRoute: RouteObject = {
  path: "account",
  handle: { routeId: "account", rightSidebar: false } satisfies RouteHandle,
  children: [
    { path: ":scope", lazy: () => import("./account-page.tsx") },
    { path: "*", loader: () => redirect(`/account/${LibraryScope.MINE}`) },
  ],
};
