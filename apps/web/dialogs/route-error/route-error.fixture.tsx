import type { LoaderFunction } from "react-router";
import { drawPage } from "../../frame/page-around.fixture.tsx";
import { RouteErrorPage } from "./route-error-page.tsx";

function Page() {
  return <main>The page itself</main>;
}

/** Draws a page at an address with a fragment, whose loader is the given one. */
export function openFailingPage(loader: LoaderFunction) {
  Object.assign(window, {
    desktopRuntime: { bootstrap: { update: { status: "idle" } }, onUpdate: () => () => {} },
  });
  return drawPage({
    routes: [{ path: "/page", loader, Component: Page, ErrorBoundary: RouteErrorPage }],
    address: "/page?a=1#top",
  });
}
