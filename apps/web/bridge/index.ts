export { getDesktopEditor } from "./desktop-editor-bridge.ts";
export { DesktopEditorBridgeProvider } from "./desktop-editor-bridge-provider.tsx";
export { useDesktopLoading } from "./use-desktop-loading.ts";
export {
  endDesktopFileImport,
  hasDesktopFileImport,
  takeDesktopFileImport,
  takeDesktopWorkspace,
} from "./workspace-handoff.ts";
