import type { ReactNode } from "react";
import { createBrowserRouter, RouterContextProvider } from "react-router";
import { RouterProvider } from "react-router/dom";
import { DesktopEditorBridgeProvider } from "../../bridge/index.ts";
import { OfferedPagesContext } from "../../frame/index.ts";
import { type AppStore, storeRouterContext } from "../../store/index.ts";
import { createRouteTable, listPages } from "./route-table.tsx";

/** Starts the router of an editor page, which at once loads the route of the page's address. */
export function createEditorRoot(store: AppStore): ReactNode {
  const routes = createRouteTable();
  const router = createBrowserRouter(routes, {
    future: { v8_middleware: true },
    getContext: () => new RouterContextProvider(new Map([[storeRouterContext, store]])),
  });
  return (
    <DesktopEditorBridgeProvider store={store} router={router}>
      <OfferedPagesContext value={new Set(listPages(routes))}>
        <RouterProvider router={router} />
      </OfferedPagesContext>
    </DesktopEditorBridgeProvider>
  );
}
