export {
  type DesktopEditorBridge,
  getDesktopEditor,
  type PanelState,
} from "./bridge/desktop-editor-bridge.ts";
export { useDesktopLoading } from "./bridge/use-desktop-loading.ts";
export { DesktopUpdateButton } from "./notices/desktop-update-button.tsx";
export { getRouterStore, storeRouterContext } from "./router-store.ts";
export { hasDesktopFileImport, takeDesktopFileImport } from "./store/workspace-handoff.ts";
