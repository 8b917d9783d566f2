import { basename } from "node:path";
import type { HostPage } from "@sievelab/desktop-host";
import type {
  ActiveTabStatus,
  DesktopTabEntry,
  DesktopTabModel,
  WorkspaceStatus,
} from "@sievelab/schemas";
import { type EditorMode, parseEditorPath } from "@sievelab/shared";
import type { SessionTab } from "../session/session-records.ts";

/** What pages other than the shell page see of the tabs. */
export const EMPTY_TAB_MODEL: DesktopTabModel = { tabs: [], activeId: null, activeStatus: null };

/** Describes a tab for the tab strip; one without a page is told from what it last reported. */
export function createTabEntry(
  tab: SessionTab,
  status: WorkspaceStatus | null,
  isOpening: boolean,
): DesktopTabEntry {
  const page = status ?? tab;
  return {
    id: tab.id,
    customName: tab.name,
    documentTitle:
      page.destination === "file" && tab.filePath ? basename(tab.filePath) : page.workspaceTitle,
    viewKey: status ? status.viewKey : (readEditorMode(tab.url) ?? tab.pageId),
    isNavigating: status?.isNavigating ?? false,
    isLoading: isOpening || (status?.isLoading ?? false),
  };
}

/** The mode that an editor's page will report once it is there, so that the tab looks the same. */
function readEditorMode(url: string): EditorMode | undefined {
  return parseEditorPath(new URL(url).pathname)?.editorMode;
}

export function createActiveTabStatus(page: HostPage, status: WorkspaceStatus): ActiveTabStatus {
  const { leftOpen, rightOpen, canToggleLeft, canToggleRight, modalOpen } = status;
  return {
    leftOpen,
    rightOpen,
    canToggleLeft,
    canToggleRight,
    canGoBack: page.canGoBack && !modalOpen,
    canGoForward: page.canGoForward && !modalOpen,
  };
}
