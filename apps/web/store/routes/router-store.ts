import { createContext, type RouterContextProvider } from "react-router";
import type { AppStore } from "../index.ts";

declare module "react-router" {
  interface Future {
    // Route loaders get a typed context.
    v8_middleware: true;
  }
}

/** Where the router keeps the page's store for the loaders of its routes. */
export const storeRouterContext = createContext<AppStore>();

/** The page's store, for a route loader. */
export function getRouterStore(context: Readonly<RouterContextProvider>): AppStore {
  return context.get(storeRouterContext);
}
