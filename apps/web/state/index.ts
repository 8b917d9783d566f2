export { shallowEqual } from "react-redux";
export * from "./active-regex/index.ts";
export type { AppEvent } from "./app-event-emitter.ts";
export { type AppEventListener, type AppEvents, appEvents } from "./app-events.ts";
export { BUILD_TIME, VERSION_TEXT } from "./build-info.ts";
export { type ConfigState, embedModeEnabled, minimalInterfaceEnabled } from "./config-slice.ts";
export { clearCssVariables, getCssVariable, readCssVariable } from "./css-variables.ts";
export { DATE_TIME_FORMAT, formatDate, formatRelativeTime } from "./date-formats.ts";
export type { Debounced } from "./debounce.ts";
export * from "./delete-codes/index.ts";
export { getDesktopRuntime } from "./desktop-runtime.ts";
export {
  type DetailsPlace,
  type DetailsSectionSelection,
  selectDetailsSections,
  useDetailsSections,
} from "./details-sections.ts";
export {
  type CapabilityEntryPoint,
  type CapabilityState,
  type EditorCapability,
  type EditorRoute,
  useEditorCapability,
  useEditorRoute,
} from "./editor-capabilities.ts";
export { getEditorModeLabel } from "./editor-mode-label.ts";
export {
  currentThemeChanged,
  documentTitleChanged,
  type GeneralState,
  metaDescriptionChanged,
} from "./general-slice.ts";
export { createRandomKey, type WithoutKey, withNewKey } from "./keys.ts";
export * from "./languages/index.ts";
export { isLibraryScope, LibraryScope } from "./library-scope.ts";
export { arraysEqualBy, reorderByKeys } from "./lists.ts";
export { localStore } from "./local-store.ts";
export {
  type MatchResultView,
  type MatchRunState,
  markMatchRunRunning,
  resetMatchRunState,
  setMatchRunState,
  useMatchRunState,
} from "./match-run-state.ts";
export { type NewFeature, useNewFeatureIndicator } from "./new-features.ts";
export { nodeToText } from "./node-to-text.ts";
export {
  createNumberFormatter,
  getBrowserLocale,
  ONE_DECIMAL_FORMAT,
  PERCENT_FORMAT,
  useDurationFormatter,
  useNumberFormat,
} from "./number-formats.ts";
export { clamp, formatOrdinal, parseIntegerParam, roundNonNegative } from "./numbers.ts";
export { APP_ROOT_SELECTOR, DELETE_CODES_STORAGE_KEY, TEMP_STORAGE_KEY } from "./page-constants.ts";
export { defaultPageDescription, defaultPageTitle, formatPageTitle } from "./page-titles.ts";
export { createPageValue, type PageValue, usePageValue } from "./page-value.ts";
export * from "./pipeline/index.ts";
export * from "./product-links.ts";
export * from "./regex-editor/index.ts";
export { type AppDispatch, type AppStore, appReducer, type RootState } from "./root-state.ts";
export { type RouteHandle, useRouteHandleValue, useRouteMatchWithHandle } from "./route-handles.ts";
export * from "./settings/index.ts";
export { useAppDispatch, useAppSelector, useAppStore } from "./store-hooks.ts";
export { createStoreListeners, type StoreListeners } from "./store-listeners.ts";
export {
  createToastOptions,
  showToast,
  type ToastOptions,
  toastManager,
  useToast,
} from "./toasts.ts";
export { trackEvent } from "./track-event.ts";
export {
  createEmptyUnitTestsState,
  createUnitTestsState,
  selectUnitTestProgress,
  selectUnitTestsFinished,
  type UnitTestComparison,
  type UnitTestFilter,
  type UnitTestReport,
  type UnitTestResult,
  type UnitTestsState,
  unitTestAdded,
  unitTestDetailsChanged,
  unitTestDetailsToggled,
  unitTestDuplicated,
  unitTestFilterChanged,
  unitTestHighlightCleared,
  unitTestInputFocused,
  unitTestingFinished,
  unitTestingStarted,
  unitTestingStatusChanged,
  unitTestModified,
  unitTestOpened,
  unitTestOrderChanged,
  unitTestRemoved,
  unitTestsAdded,
  unitTestsInvalidated,
} from "./unit-tests-slice.ts";
export { useDebounced } from "./use-debounced.ts";
export { useDocumentTitle } from "./use-document-title.ts";
export { useInitialViewReady } from "./use-initial-view-ready.ts";
export { usePrevious } from "./use-previous.ts";
export { useUpdateEffect } from "./use-update-effect.ts";
export { useViewportWidth } from "./use-viewport-width.ts";
export { type Session, SIGNED_OUT_USER, sessionUpdated } from "./user-slice.ts";
export {
  createInitialViewState,
  DETAILS_SECTIONS,
  type DetailsSection,
  leftSidebarVisibilityChanged,
  leftSidebarWidthChanged,
  type PanelGroup,
  panelSizesChanged,
  rightSidebarSectionClosed,
  rightSidebarSectionMoved,
  rightSidebarSectionOpened,
  rightSidebarWidthChanged,
  rightSidebarWidthReset,
  type ViewState,
} from "./view-slice.ts";
export * from "./workspace/index.ts";
