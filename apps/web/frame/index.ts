export { DetailsPanel } from "./details/details-panel.tsx";
export type { DetailsSectionContents } from "./details/section-contents.ts";
export { PageLayout } from "./layout/page-layout.tsx";
export { PanelControls } from "./layout/panel-controls.tsx";
export {
  type DetailsSide,
  type PanelLayout,
  type PanelSide,
  usePanelLayout,
} from "./layout/panel-layout.ts";
export { PanelLayoutProvider } from "./layout/panel-layout-provider.tsx";
export { ResizableColumn, ResizablePanel } from "./layout/resizable-column.tsx";
export { OutsideLink } from "./menus/outside-link.tsx";
export { NavigationPanel } from "./navigation/navigation-panel.tsx";
export { OfferedPagesContext } from "./offered-pages.ts";
export * from "./tabs/index.ts";
export { createDialogTool, type EditorTool } from "./tools/editor-tool.tsx";
export { ToolButton, ToolEntry, ToolHost } from "./tools/tool-entry.tsx";
export { FavoriteToggleButton } from "./workspace-menu/favorite-toggle-button.tsx";
export { WorkspaceMenu } from "./workspace-menu/workspace-menu.tsx";
