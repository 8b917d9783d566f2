import { useInitialViewReady } from "../../page/index.ts";
import { createLazyPanel } from "../../ui/index.ts";

const RouteErrorPage = createLazyPanel(
  async () => (await import("./route-error-page.tsx")).RouteErrorPage,
);

/** Stands in the place of a page that cannot be shown. Most people never need it. */
export function RouteError() {
  useInitialViewReady();
  return <RouteErrorPage />;
}
