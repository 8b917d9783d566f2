import { Outlet } from "react-router";
import { PanelControls, PanelLayoutProvider } from "../../frame/index.ts";
import { FullscreenRoute } from "../../fullscreen/index.ts";
import { GlobalShortcutListener } from "../../shortcuts/index.ts";
import { useInitialViewReady, useRouteHandleValue } from "../../state/index.ts";
import { ErrorBoundary, ToastViewport } from "../../ui/index.ts";
import { CrashPage } from "./crash-page.tsx";
import { UnsavedChangesBlocker } from "./unsaved-changes-blocker.tsx";

/** What every route of an editor page has around it. */
export function AppLayout() {
  useInitialViewReady();
  const hasLayer = useRouteHandleValue("fullscreen") !== null;
  return (
    <ErrorBoundary fallback={(error) => <CrashPage error={error} />}>
      <PanelLayoutProvider fullscreenLayerOpen={hasLayer}>
        <PanelControls />
        <Outlet />
      </PanelLayoutProvider>
      <UnsavedChangesBlocker />
      <GlobalShortcutListener />
      <ToastViewport />
      <FullscreenRoute />
    </ErrorBoundary>
  );
}
