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
export { isLibraryScope, LibraryScope } from "./library-scope.ts";
export {
  type RouteHandle,
  useRouteHandleValue,
  useRouteMatchWithHandle,
} from "./route-handles.ts";
export { getRouterStore, storeRouterContext } from "./router-store.ts";
