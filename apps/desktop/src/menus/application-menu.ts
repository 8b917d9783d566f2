/*
 * Describes the menu bar as plain data, which does nothing until an item is clicked.
 * `createApplicationMenu` hands the same options to one builder for each menu. A click then goes
 * one of three ways: as an action to the active tab's page, as a message to the shell page, or as
 * a call in this process, often wrapped in `run` so that a failure is reported. Clicks look up
 * `workspace.views` anew each time, so an item built before the views exist works once they do,
 * and does nothing until then.
 */
import type { DesktopHost, MenuItemOptions } from "@sievelab/desktop-host";
import type { PageAction } from "@sievelab/schemas";
import {
  DOCS_HOME_URL,
  FEEDBACK_MAIL_URL,
  hasRealHost,
  SAVE_WORKSPACE,
  TOGGLE_SIDEBAR,
  UPDATE_WORKSPACE,
} from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { edition } from "../app/edition.ts";
import { reportError } from "../crash-reports/report-error.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";
import type { OpenMenus } from "./open-menus.ts";

/**
 * Labels, keys and visibility are worked out while the menu is built. A change of
 * `panelShortcutsEnabled` therefore shows only in a menu that is created again.
 */
export interface ApplicationMenuOptions {
  host: DesktopHost;
  workspace: WorkspaceWindow;
  openMenus: OpenMenus;
  /** The keys for the side panels belong to the menu; the user can switch them off. */
  panelShortcutsEnabled: boolean;
  checkForUpdates: () => Promise<void>;
}

/**
 * One object stands in many places of the menus, so it must not be changed.
 */
const separator: MenuItemOptions = { type: "separator" };

/** Describes the menu bar. What is enabled in it depends on the window, see `menu-state.ts`. */
export function createApplicationMenu(options: ApplicationMenuOptions): MenuItemOptions[] {
  return [
    createAppMenu(options),
    createFileMenu(options),
    createEditMenu(options),
    createViewMenu(options),
    createWindowMenu(options),
    createHelpMenu(options),
  ];
}

/** An item whose command the active tab's page carries out. */
function createActionItem(
  { workspace }: ApplicationMenuOptions,
  id: PageAction,
  label: string,
  accelerator?: string,
): MenuItemOptions {
  // The id serves twice, as the name of the menu item and as the action sent to the page; renaming
  // one renames the other.
  return { id, label, accelerator, click: () => workspace.runWorkspaceAction(id) };
}

/** A click whose failure the user is told of. */
function run({ host }: ApplicationMenuOptions, action: () => Promise<unknown> | undefined) {
  // `action` gives undefined when it finds no views, and the click then ends quietly. A promise
  // that rejects goes to `reportError`; `void` drops the promise, so the click itself returns
  // nothing to wait for.
  return () => void action()?.catch((error) => reportError(host, error));
}

function createAppMenu(options: ApplicationMenuOptions): MenuItemOptions {
  const { workspace, checkForUpdates } = options;
  return {
    type: "applicationMenu",
    id: "application",
    label: edition.product.name,
    before: [
      createActionItem(options, "show-changelog", t("What's New")),
      {
        id: "check-updates",
        label: t("Check for Updates…"),
        click: run(options, checkForUpdates),
      },
      separator,
      createActionItem(options, "show-settings", t("Settings…")),
      {
        id: "choose-server",
        label: `${t("Connect to a server")}…`,
        visible: edition.isEnterprise,
        // The shell page is asked, not the page of a tab, so this does not depend on which tab is
        // active. The item is in the list of every edition and merely hidden outside the
        // enterprise one.
        click: () => workspace.views?.shell.page.send("desktop:request-server"),
      },
      {
        id: "sign-out",
        label: t("Sign Out…"),
        click: () => workspace.views?.shell.page.send("desktop:request-sign-out"),
      },
      separator,
    ],
  };
}

function createFileMenu(options: ApplicationMenuOptions): MenuItemOptions {
  const { workspace, openMenus } = options;
  // The order of `openMenus.actions` matters: the first must be the item for a new tab, and there
  // must be at least one. Of three actions, the first stands alone above the separator and the
  // other two come just before `openRecent`.
  const [newTab, ...openItems] = openMenus.actions;
  return {
    id: "file",
    label: t("File"),
    submenu: [
      newTab!,
      separator,
      ...openItems,
      openMenus.openRecent,
      separator,
      createActionItem(options, "save", t("Save"), SAVE_WORKSPACE.accelerator),
      createActionItem(options, "save-as", t("Save As…"), UPDATE_WORKSPACE.accelerator),
      createActionItem(options, "export", t("Save a Copy…")),
      separator,
      {
        id: "close",
        label: t("Close Tab"),
        accelerator: "CmdOrCtrl+W",
        click: run(options, () => workspace.views?.requestTabCommand("close")),
      },
    ],
  };
}

function createEditMenu(options: ApplicationMenuOptions): MenuItemOptions {
  const { host, workspace } = options;
  // macOS gives these keys to its menu alone, so that text editors would never see them.
  const historyItems: MenuItemOptions[] = [
    {
      id: "page-undo",
      label: t("Undo // in the Edit menu"),
      accelerator: "Cmd+Z",
      // With the key taken by the menu, the page sees no key press, so the click has to ask the
      // workspace for the step back.
      click: () => workspace.editHistory("undo"),
    },
    {
      id: "page-redo",
      label: t("Redo"),
      accelerator: "Cmd+Shift+Z",
      click: () => workspace.editHistory("redo"),
    },
  ];
  // On other systems `before` is empty: the menu claims no undo or redo keys of its own here, and
  // the page can handle them.
  return {
    type: "editMenu",
    before: host.application.platform === "darwin" ? historyItems : [],
    after: [
      separator,
      createActionItem(options, "find", t("Find…")),
      createActionItem(options, "find-next", t("Find Next")),
      createActionItem(options, "find-previous", t("Find Previous")),
    ],
  };
}

function createViewMenu(options: ApplicationMenuOptions): MenuItemOptions {
  const { host, panelShortcutsEnabled } = options;
  // Without an accelerator the item can still be clicked, but the menu no longer takes the key.
  // Both sides follow the one setting.
  const keysOf = (side: "left" | "right") =>
    panelShortcutsEnabled ? TOGGLE_SIDEBAR[side].accelerator : undefined;
  // The separator belongs to the group, so a packaged application, which leaves the group out,
  // does not show two separators in a row.
  const developerItems: MenuItemOptions[] = [separator, { type: "toggleDeveloperTools" }];
  return {
    id: "view",
    label: t("View"),
    submenu: [
      createActionItem(options, "toggle-left", t("Toggle Navigation Panel"), keysOf("left")),
      createActionItem(options, "toggle-right", t("Toggle Details Panel"), keysOf("right")),
      ...(host.application.isPackaged ? [] : developerItems),
      separator,
      { type: "resetZoom" },
      { type: "zoomIn" },
      { type: "zoomOut" },
      separator,
      { type: "toggleFullScreen" },
    ],
  };
}

function createWindowMenu(options: ApplicationMenuOptions): MenuItemOptions {
  // The tab keys name Ctrl and not CmdOrCtrl, since macOS keeps Cmd+Tab for switching
  // applications. The step is 1 for the next tab and -1 for the one before.
  const { workspace } = options;
  return {
    type: "windowMenu",
    before: [
      {
        id: "next-tab",
        label: t("Next Tab"),
        accelerator: "Ctrl+Tab",
        click: run(options, () => workspace.views?.selection.selectAdjacent(1)),
      },
      {
        id: "previous-tab",
        label: t("Previous Tab"),
        accelerator: "Ctrl+Shift+Tab",
        click: run(options, () => workspace.views?.selection.selectAdjacent(-1)),
      },
      {
        id: "rename-tab",
        label: t("Rename Tab…"),
        click: run(options, () => workspace.views?.requestTabCommand("rename")),
      },
      separator,
    ],
  };
}

function createHelpMenu(options: ApplicationMenuOptions): MenuItemOptions {
  const { host, workspace } = options;
  // The item is always created; an address that `hasRealHost` turns down only hides it. Opening
  // goes through `run`, so an address that cannot be opened is reported to the user.
  const createLinkItem = (id: string, label: string, address: string): MenuItemOptions => ({
    id,
    label,
    visible: hasRealHost(address),
    click: run(options, () => host.system.openAddress(address)),
  });
  return {
    type: "helpMenu",
    before: [
      createActionItem(options, "show-shortcuts", t("Keyboard Shortcuts…")),
      createLinkItem("documentation", t("Documentation"), DOCS_HOME_URL),
      {
        id: "third-party-licenses",
        label: t("Licenses and Attribution…"),
        // Like the other messages to the shell page, this one is sent without waiting for an
        // answer.
        click: () => workspace.views?.shell.page.send("desktop:licenses"),
      },
      createLinkItem("feedback", t("Send Feedback…"), FEEDBACK_MAIL_URL),
      separator,
      {
        id: "reload",
        label: t("Reload Application"),
        click: run(options, () => workspace.loading.reload()),
      },
    ],
  };
}
