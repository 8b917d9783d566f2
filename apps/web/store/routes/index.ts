export { useDetailsSections } from "./details-sections.ts";
export {
  type CapabilityState,
  type EditorCapability,
  getRegexRequiredMessage,
  useEditorCapability,
  useEditorRoute,
} from "./editor-capabilities.ts";
export {
  type RouteHandle,
  useRouteHandleValue,
  useRouteMatchWithHandle,
} from "./route-handles.ts";
export { getRouterStore, loadAhead, storeRouterContext } from "./router-store.ts";
export { useEditorModePath } from "./use-editor-mode-path.ts";
