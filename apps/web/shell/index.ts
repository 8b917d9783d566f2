export type { DesktopEditorBridge, PanelState } from "./bridge/desktop-editor-bridge.ts";
export { useDesktopLoading } from "./bridge/use-desktop-loading.ts";
export { getRouterStore } from "./router-store.ts";
export { hasDesktopFileImport, takeDesktopFileImport } from "./store/workspace-handoff.ts";
