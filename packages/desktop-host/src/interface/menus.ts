/** Makes menus, and shows one of them as the menu bar. */
export interface HostMenus {
  create(items: readonly MenuItemOptions[]): HostMenu;
  setMenuBar(menu: HostMenu): void;
}

/** A menu that can be shown. */
export interface HostMenu {
  readonly items: readonly HostMenuItem[];
  /** Looks through the menu and its submenus. */
  find(id: string): HostMenuItem | null;
}

/** An entry of a menu. */
export interface HostMenuItem {
  readonly id: string;
  readonly type: "command" | "separator" | "submenu";
  readonly label: string;
  readonly accelerator: string | null;
  readonly submenu: HostMenu | null;
  /** Can be changed at any time; the menu on the screen follows. */
  enabled: boolean;
  visible: boolean;
  /** Does what a press on the item does; nothing while it is disabled. */
  click(): void;
}

/** What an entry is made from. */
export type MenuItemOptions =
  | { type: "separator"; id?: string }
  | StandardMenuItem
  | {
      type?: undefined;
      id?: string;
      label: string;
      /** Keys joined by "+", such as "CmdOrCtrl+Shift+S". */
      accelerator?: string;
      enabled?: boolean;
      visible?: boolean;
      click?: () => void;
      submenu?: readonly MenuItemOptions[];
    };

/** An item or a whole menu that the host knows; its label can be replaced. */
export interface StandardMenuItem {
  type: StandardMenu | StandardCommand;
  id?: string;
  label?: string;
  enabled?: boolean;
  visible?: boolean;
  /** Items of the shell before and after the host's own ones; only for whole menus. */
  before?: readonly MenuItemOptions[];
  after?: readonly MenuItemOptions[];
}

/** The whole menus that the host knows. */
export type StandardMenu = "applicationMenu" | "editMenu" | "windowMenu" | "helpMenu";

/** The commands that the host carries out itself. */
export type StandardCommand =
  | "undo"
  | "redo"
  | "cut"
  | "copy"
  | "paste"
  | "selectAll"
  | "resetZoom"
  | "zoomIn"
  | "zoomOut"
  | "toggleFullScreen"
  | "toggleDeveloperTools"
  | "minimise"
  | "quit";
