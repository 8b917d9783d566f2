export * from "./active-regex/index.ts";
export type { AppEvent } from "./app-event-emitter.ts";
export { type AppEventListener, type AppEvents, appEvents } from "./app-events.ts";
export { type ConfigState, embedModeEnabled, minimalInterfaceEnabled } from "./config-slice.ts";
export type { Debounced } from "./debounce.ts";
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
export {
  currentThemeChanged,
  documentTitleChanged,
  type GeneralState,
  metaDescriptionChanged,
} from "./general-slice.ts";
export { createRandomKey, type WithoutKey, withNewKey } from "./keys.ts";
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
export { createPageValue, type PageValue, usePageValue } from "./page-value.ts";
export * from "./pipeline/index.ts";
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
