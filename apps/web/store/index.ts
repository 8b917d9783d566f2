export { shallowEqual } from "react-redux";
export * from "./active-regex/index.ts";
export * from "./backend/index.ts";
export { embedModeEnabled, minimalInterfaceEnabled } from "./config-slice.ts";
export { createSelector } from "./create-selector.ts";
export { currentThemeChanged } from "./general-slice.ts";
export * from "./quiz/index.ts";
export * from "./regex-editor/index.ts";
export { type AppStore, appReducer, type RootState } from "./root-state.ts";
export * from "./routes/index.ts";
export { useSessionActions } from "./session-actions.ts";
export * from "./settings/index.ts";
export { useAppDispatch, useAppSelector, useAppStore } from "./store-hooks.ts";
export { createStoreListeners } from "./store-listeners.ts";
export { useDocumentTitle } from "./use-document-title.ts";
export { accountChanged, SIGNED_OUT_USER, sessionUpdated } from "./user-slice.ts";
export {
  createInitialViewState,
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
export { watchState } from "./watch-state.ts";
export * from "./workspace/index.ts";
