/*
 * Declares the library's routes, with the page as parent and the entry as its child, so the list
 * stays mounted while an entry opens and closes.
 */
import type { RouteObject } from "react-router";
import type { RouteHandle } from "../store/index.ts";

/** The community's published workspaces; an entry opens over the list. */
export const libraryRoute: RouteObject = {
  path: "library",
  handle: { routeId: "library", rightSidebar: false } satisfies RouteHandle,
  lazy: () => import("./library-page.tsx"),
  children: [
    { path: ":libraryId", lazy: () => import("./entry/library-entry-page.tsx") },
    {
      path: "*",
      // A deeper address such as /library/a/b fits no entry and gets the same 404 as an entry that
      // does not exist.
      loader: () => {
        throw new Response(null, { status: 404, statusText: "Not Found" });
      },
    },
  ],
};
