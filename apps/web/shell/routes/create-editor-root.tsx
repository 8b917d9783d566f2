import { resolveEditorLocation } from "@sievelab/shared";
import type { ReactNode } from "react";
import { createBrowserRouter, type DataRouter, RouterContextProvider } from "react-router";
import { RouterProvider } from "react-router/dom";
import { DesktopEditorBridgeProvider } from "../../bridge/index.ts";
import { OfferedPagesContext } from "../../frame/index.ts";
import { holdKeyboardForPage } from "../../shortcuts/index.ts";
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

/** What is typed on the way to another editor is for that one. */
function holdKeyboardWhileLoading({ location, navigation }: DataRouter["state"]): void {
  const editor = navigation.location && resolveEditorLocation(navigation.location);
  if (editor && editor.identity !== resolveEditorLocation(location)?.identity) {
    holdKeyboardForPage(navigation.location.pathname);
  }
}
