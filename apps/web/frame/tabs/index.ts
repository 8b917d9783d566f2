export { EditorTabStrip } from "./editor-tab-strip.tsx";
export { RenameDialog } from "./rename-dialog.tsx";
export { type RunStatus, RunStatusIcon } from "./run-status-icon.tsx";
export type { GetTabMenuProps } from "./tab.tsx";
export { TabStrip } from "./tab-strip.tsx";
export type { TabStripItem } from "./tab-strip-item.ts";
export { TestStringTabs } from "./test-string-tabs.tsx";
