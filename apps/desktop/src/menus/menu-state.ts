import type { HostMenu } from "@sievelab/desktop-host";
import type { WorkspaceStatus } from "@sievelab/schemas";
import type { AccountSession } from "../account/account-session.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";

interface MenuState {
  /** Something new can be opened. */
  canOpen: boolean;
  canUseTab: boolean;
  hasMultipleTabs: boolean;
  /** The active tab's page, while it is in front and can be told to do things. */
  workspace: WorkspaceStatus | null;
  /** The same page, also while the shell page lies over it. */
  status: WorkspaceStatus | null;
  hasShell: boolean;
  canSignOut: boolean;
}

/** When each item of the menu bar is enabled. */
const ENABLED: Record<string, (state: MenuState) => boolean | undefined> = {
  "new-tab": (state) => state.canOpen,
  "open-file": (state) => state.canOpen,
  "open-workspace": (state) => state.canOpen,
  "rename-tab": (state) => state.canUseTab,
  close: (state) => state.canUseTab,
  "next-tab": (state) => state.canUseTab && state.hasMultipleTabs,
  "previous-tab": (state) => state.canUseTab && state.hasMultipleTabs,
  find: (state) => state.workspace?.canFind,
  "find-next": (state) => state.workspace?.canFind,
  "find-previous": (state) => state.workspace?.canFind,
  save: (state) => state.canOpen && state.status?.canSave,
  "save-as": (state) => state.canOpen && state.status?.canSave,
  export: (state) => state.canOpen && state.status?.canExport,
  "show-settings": (state) => state.workspace !== null,
  "show-changelog": (state) => state.workspace !== null,
  "show-shortcuts": (state) => state.workspace !== null,
  "toggle-left": (state) => state.workspace?.canToggleLeft,
  "toggle-right": (state) => state.workspace?.canToggleRight,
  "third-party-licenses": (state) => state.hasShell,
  "choose-server": (state) => state.canOpen,
  "sign-out": (state) => state.canSignOut,
};

function readState(
  { views, window }: WorkspaceWindow,
  { canOpenEditor, canSignOut }: AccountSession,
): MenuState {
  const canOpen = canOpenEditor && !window?.isDestroyed && views?.layers.layer !== "modal";
  const tab = views?.layers.shown ?? null;
  const status = tab?.status ?? null;
  return {
    canOpen,
    canUseTab: canOpen && tab !== null,
    hasMultipleTabs: views?.hasMultipleTabs ?? false,
    workspace: canOpen && views?.layers.layer === "workspace" ? status : null,
    status,
    hasShell: views !== null,
    canSignOut,
  };
}

/**
 * Enables and disables the items of the menu bar and of the dock's menu. Items that the dock's menu
 * was built without use for, such as an empty list, stay disabled.
 */
export function updateMenuState(
  menuBar: HostMenu,
  usableOpenItems: HostMenu["items"],
  workspace: WorkspaceWindow,
  accounts: AccountSession,
): void {
  const state = readState(workspace, accounts);
  for (const [id, isEnabled] of Object.entries(ENABLED)) {
    const item = menuBar.find(id);
    if (item) item.enabled = Boolean(isEnabled(state));
  }
  for (const item of usableOpenItems) item.enabled = state.canOpen;
  const checkUpdates = menuBar.find("check-updates");
  if (checkUpdates) checkUpdates.visible = accounts.canOpenEditor;
}
