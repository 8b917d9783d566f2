export { type AppEventListener, appEvents } from "./app-events.ts";
export { BUILD_TIME, VERSION_TEXT } from "./build-info.ts";
export { installErrorHandlers, reportEngineFailure } from "./crash-reports.ts";
export { clearCssVariables, getCssVariable } from "./css-variables.ts";
export * from "./delete-codes/index.ts";
export {
  getDesktopRuntime,
  getUpstreamOrigin,
  isUpstreamLocal,
  protectLink,
  usePushedValue,
} from "./desktop-runtime.ts";
export { getEditorModeLabel } from "./editor-mode-label.ts";
export { firstView } from "./first-view.ts";
export * from "./formats/index.ts";
export * from "./hooks/index.ts";
export { createRandomKey, type WithoutKey, withNewKey } from "./keys.ts";
export * from "./languages/index.ts";
export { isLibraryScope, LibraryScope } from "./library-scope.ts";
export { arraysEqualBy, reorderByKeys } from "./lists.ts";
export { localStore } from "./local-store.ts";
export {
  type MatchRunState,
  markMatchRunRunning,
  resetMatchRunState,
  setMatchRunState,
  useMatchRunState,
} from "./match-run-state.ts";
export { matchesQuery } from "./matches-query.ts";
export { type NewFeature, skipNewsForNewUser, useNewFeatureIndicator } from "./new-features.ts";
export {
  APP_ROOT_SELECTOR,
  TEMP_STORAGE_KEY,
} from "./page-constants.ts";
export { defaultPageDescription, defaultPageTitle, formatPageTitle } from "./page-titles.ts";
export { createPageValue, type PageValue, usePageValue } from "./page-value.ts";
export * from "./product-links.ts";
export { runAtOnce, runInSlices } from "./run-in-slices.ts";
export { tellOfDownloads } from "./tell-of-downloads.ts";
export { tellOfSaving } from "./tell-of-saving.ts";
export {
  createToastOptions,
  showToast,
  type ToastOptions,
  toastManager,
  useToast,
} from "./toasts.ts";
export { trackEvent } from "./track-event.ts";
export { useInitialViewReady } from "./use-initial-view-ready.ts";
export { useViewportWidth } from "./use-viewport-width.ts";
export { whenFound } from "./when-found.ts";
