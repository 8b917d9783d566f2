/*
 * Puts the panels, dialogs, notices and keyboard handling around the page of the current route.
 * One error boundary holds them all, so an error while drawing any of them replaces the whole
 * layout with the crash page. The panel layout encloses just its controls and the routed page; the
 * rest stands beside it.
 */
import { Outlet } from "react-router";
import { GlobalDialogs } from "../../dialogs/index.ts";
import { PanelControls, PanelLayoutProvider } from "../../frame/index.ts";
import { FullscreenRoute } from "../../fullscreen/index.ts";
import { firstView, useInitialViewReady } from "../../page/index.ts";
import { GlobalShortcutListener, KeyboardOwner } from "../../shortcuts/index.ts";
import { useRouteHandleValue } from "../../store/index.ts";
import { createLateComponent, ErrorBoundary, loadAfter, ToastViewport } from "../../ui/index.ts";
import { detailsSections } from "../../workbench/index.ts";
import { CrashPage } from "./crash-page.tsx";
import { UnsavedChangesBlocker } from "./unsaved-changes-blocker.tsx";

/**
 * The import stands inside a function, so that the notice's code is not part of what this module
 * loads at its start. The two notices below do the same.
 */
const AccountLanguage = createLateComponent(
  loadAfter(
    firstView,
    async () => (await import("../notices/account-language.tsx")).AccountLanguage,
  ),
  { failure: null },
);
const LanguageSuggestion = createLateComponent(
  loadAfter(
    firstView,
    async () => (await import("../notices/language-suggestion.tsx")).LanguageSuggestion,
  ),
  { failure: null },
);
const WhatsNewToast = createLateComponent(
  loadAfter(firstView, async () => (await import("../notices/whats-new-toast.tsx")).WhatsNewToast),
  { failure: null },
);

/** What every route of an editor page has around it. */
export function AppLayout() {
  // Called outside the boundary that this component draws, which can't catch an error thrown here.
  useInitialViewReady();
  const hasLayer = useRouteHandleValue("fullscreen") !== null;
  return (
    <ErrorBoundary fallback={(error) => <CrashPage error={error} />}>
      <PanelLayoutProvider sectionContents={detailsSections} fullscreenLayerOpen={hasLayer}>
        <PanelControls />
        <Outlet />
      </PanelLayoutProvider>
      <GlobalDialogs />
      <UnsavedChangesBlocker />
      <AccountLanguage />
      <LanguageSuggestion />
      <WhatsNewToast />
      <GlobalShortcutListener />
      <KeyboardOwner />
      <ToastViewport />
      <FullscreenRoute />
    </ErrorBoundary>
  );
}
