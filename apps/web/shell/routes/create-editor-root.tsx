import { type LocatedEditor, resolveEditorLocation } from "@sievelab/shared";
import type { ReactNode } from "react";
import { createBrowserRouter, type DataRouter, RouterContextProvider } from "react-router";
import { RouterProvider } from "react-router/dom";
import { DesktopEditorBridgeProvider } from "../../bridge/index.ts";
import { OfferedPagesContext } from "../../frame/index.ts";
import { holdKeyboardForPage, releaseKeyboardUnlessFor } from "../../shortcuts/index.ts";
import { type AppStore, storeRouterContext } from "../../store/index.ts";
import { createRouteTable, listPages } from "./route-table.tsx";

/** Starts the router of an editor page, which at once loads the route of the page's address. */
export function createEditorRoot(store: AppStore): ReactNode {
  const routes = createRouteTable();
  const router = createBrowserRouter(routes, {
    future: { v8_middleware: true },
    getContext: () => new RouterContextProvider(new Map([[storeRouterContext, store]])),
  });
  router.subscribe(holdKeyboardWhileLoading);
  return (
    <DesktopEditorBridgeProvider store={store} router={router}>
      <OfferedPagesContext value={new Set(listPages(routes))}>
        <RouterProvider router={router} />
      </OfferedPagesContext>
    </DesktopEditorBridgeProvider>
  );
}

/** What is typed on the way to another page is for that one; another workspace comes into the same. */
function holdKeyboardWhileLoading({ location, navigation, errors }: DataRouter["state"]): void {
  const next = navigation.location && resolveEditorLocation(navigation.location);
  if (next && isPipeline(next) !== isPipeline(resolveEditorLocation(location))) {
    holdKeyboardForPage(navigation.location.pathname);
  } else if (!navigation.location) {
    releaseKeyboardUnlessFor(errors ? null : location.pathname);
  }
}

/** Null for a page that is no editor's. */
function isPipeline(editor: LocatedEditor | null): boolean | null {
  return editor && editor.editorMode === "text-pipeline";
}
