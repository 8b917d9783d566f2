import { appEvents } from "./app-events.ts";

/**
 * Ends once the first view of the page has loaded; what only stands beside it is fetched then. Nobody can
 * be waiting for that: until the first view is there, the page is covered.
 */
export const firstView = new Promise<void>((resolve) => {
  appEvents.once("initialView:ready", () => {
    performance.mark("first-view");
    resolve();
  });
});
