import type { DesktopHost, HostMenu } from "@sievelab/desktop-host";
import type { AccountSession } from "../account/account-session.ts";
import type { DesktopLaunch } from "../app/launches.ts";
import type { RecentDocuments } from "../files/recent-documents.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";
import { createApplicationMenu } from "./application-menu.ts";
import { updateMenuState } from "./menu-state.ts";
import { changeNativeLanguage } from "./native-language.ts";
import { createOpenMenus, type OpenMenus } from "./open-menus.ts";
import { prepareWindowsJumpList, publishWindowsJumpList } from "./windows-jump-list.ts";

/** What the menus are told of. */
export type MenuChange =
  /** The window, its tabs or the account changed: items become enabled or disabled. */
  | { type: "state" }
  /** The recent documents changed. */
  | { type: "history" }
  | { type: "settings"; language: string; panelShortcutsEnabled: boolean };

export interface DesktopMenusOptions {
  host: DesktopHost;
  workspace: WorkspaceWindow;
  accounts: AccountSession;
  recentDocuments: RecentDocuments;
  /** The folder of the built pages, which holds the texts of all languages. */
  pagesFolder: string;
  dispatch: (launch: DesktopLaunch) => void;
  checkForUpdates: () => Promise<void>;
}

/** Builds all menus and gives the function that tells them of changes. */
export function installDesktopMenus(options: DesktopMenusOptions): (change: MenuChange) => void {
  const { host, recentDocuments, dispatch, pagesFolder } = options;
  const { application } = host;
  let panelShortcutsEnabled = false;
  let refresh = rebuild();

  function rebuild(): () => void {
    const slots = prepareWindowsJumpList(application, recentDocuments);
    const openMenus = createOpenMenus(recentDocuments, application.platform, dispatch);
    if (slots !== null) publishWindowsJumpList(application, slots, openMenus.sections);
    return installMenus(options, openMenus, panelShortcutsEnabled);
  }

  return (change) => {
    if (change.type === "state") {
      refresh();
      return;
    }
    if (change.type === "settings") {
      changeNativeLanguage(change.language, pagesFolder);
      panelShortcutsEnabled = change.panelShortcutsEnabled;
    }
    refresh = rebuild();
  };
}

/** Replaces the menu bar and the dock's menu, and gives the function that updates their items. */
function installMenus(
  { host, workspace, accounts, checkForUpdates }: DesktopMenusOptions,
  openMenus: OpenMenus,
  panelShortcutsEnabled: boolean,
): () => void {
  const { dock, platform } = host.application;
  const menuBar = host.menus.create(
    createApplicationMenu({
      host,
      workspace,
      openMenus,
      panelShortcutsEnabled,
      checkForUpdates: async () => {
        const item = menuBar.find("check-updates");
        if (item) item.enabled = false;
        await checkForUpdates().finally(() => {
          if (item) item.enabled = true;
        });
      },
    }),
  );
  if (platform === "darwin") hideHistoryItems(menuBar);
  const dockMenu = dock ? createDockMenu(host, openMenus) : null;
  const openItems = [menuBar.find("open-recent"), ...(dockMenu?.items ?? [])].filter(
    (item) => item !== null,
  );
  const usable = openItems.filter((item) => item.enabled && item.type !== "separator");
  const refresh = () => updateMenuState(menuBar, usable, workspace, accounts);
  refresh();
  host.menus.setMenuBar(menuBar);
  if (dockMenu) dock?.setMenu(dockMenu);
  return refresh;
}

function createDockMenu(host: DesktopHost, { actions, dockRecent }: OpenMenus): HostMenu {
  const withoutKeys = actions.map((item) => ({ ...item, accelerator: undefined }));
  return host.menus.create([...withoutKeys, { type: "separator" }, ...dockRecent]);
}

/** The menu's own items for undo and redo stand in for the system's. */
function hideHistoryItems(menuBar: HostMenu): void {
  for (const id of ["undo", "redo"]) {
    const item = menuBar.find(id);
    if (item) item.visible = false;
  }
}
