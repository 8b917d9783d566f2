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

/** How long a page may keep the user waiting before it comes without its data, in milliseconds. */
const PATIENCE = 300;

/** For route loaders: gives requests time to be answered. How they end is told by the page itself. */
export async function loadAhead(...requests: PromiseLike<unknown>[]): Promise<null> {
  const pause = new Promise((resolve) => setTimeout(resolve, PATIENCE));
  await Promise.race([Promise.all(requests), pause]);
  return null;
}
