import { Suspense } from "react";
import { useLazyComponent } from "../../ui/index.ts";

const load = async () => (await import("./route-error-page.tsx")).RouteErrorPage;

/** Stands in the place of a page that cannot be shown. Most people never need it. */
export function RouteError() {
  const { LazyComponent: RouteErrorPage } = useLazyComponent(load);
  return (
    <Suspense>
      <RouteErrorPage />
    </Suspense>
  );
}
