import { useRouteError } from "react-router";
import { useInitialViewReady } from "../../state/index.ts";
import { CrashPage } from "./crash-page.tsx";

/** Stands in the place of a page whose route has failed. */
export function RouteErrorPage() {
  useInitialViewReady();
  return <CrashPage error={useRouteError()} />;
}
