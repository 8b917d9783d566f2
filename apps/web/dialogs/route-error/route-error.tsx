import { createLateComponent } from "../../ui/index.ts";

/** Stands in the place of a page that cannot be shown. Most people never need it. */
export const RouteError = createLateComponent(
  async () => (await import("./route-error-page.tsx")).RouteErrorPage,
);
