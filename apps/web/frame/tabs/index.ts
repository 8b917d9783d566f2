export {
  EditorTabStrip,
  type EditorTabStripProps,
  type TabDeletion,
} from "./editor-tab-strip.tsx";
export { RenameDialog, type RenameTarget } from "./rename-dialog.tsx";
export { type RunStatus, RunStatusIcon } from "./run-status-icon.tsx";
export type { GetTabMenuProps } from "./tab.tsx";
export { TabStrip, type TabStripProps } from "./tab-strip.tsx";
export type { TabStripItem } from "./tab-strip-item.ts";
export { type TestStringEditing, TestStringTabs } from "./test-string-tabs.tsx";
