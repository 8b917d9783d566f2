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
  type RouteHandle,
  useRouteHandleValue,
  useRouteMatchWithHandle,
} from "./route-handles.ts";
export { getRouterStore, storeRouterContext } from "./router-store.ts";
