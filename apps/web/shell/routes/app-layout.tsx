import { Outlet } from "react-router";
import { FullscreenRoute } from "../../fullscreen/index.ts";
import { GlobalShortcutListener } from "../../shortcuts/index.ts";
import { useInitialViewReady } from "../../state/index.ts";
import { ErrorBoundary, ToastViewport } from "../../ui/index.ts";
import { CrashPage } from "./crash-page.tsx";
import { UnsavedChangesBlocker } from "./unsaved-changes-blocker.tsx";

/** What every route of an editor page has around it. */
export function AppLayout() {
  useInitialViewReady();
  return (
    <ErrorBoundary fallback={(error) => <CrashPage error={error} />}>
      <Outlet />
      <UnsavedChangesBlocker />
      <GlobalShortcutListener />
      <ToastViewport />
      <FullscreenRoute />
    </ErrorBoundary>
  );
}
