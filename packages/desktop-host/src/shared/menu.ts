/*
 * Builds a tree of menus from the shell's descriptions. Standard items are first turned into plain
 * ones with a label, and a submenu becomes a Menu of its own, with the same owner and the same
 * root. Changes at any depth therefore reach the owner with the outermost menu, while a click runs
 * the item's function or, for a standard command, the owner's runCommand.
 */
import { t } from "@sievelab/translations";
import type {
  HostMenu,
  HostMenuItem,
  MenuItemOptions,
  StandardCommand,
  StandardMenuItem,
} from "../desktop-host.ts";
import { isStandardMenu, standardCommands, standardMenus } from "./standard-menus.ts";

/** What a menu needs from the host that shows it. */
export interface MenuOwner {
  applicationName: string;
  runCommand(command: StandardCommand): void;
  /** An item became enabled, disabled, visible or hidden. */
  onChange(menu: Menu): void;
}

/** A menu as the shell described it, with the standard items filled in. */
export class Menu implements HostMenu {
  readonly items: readonly MenuItem[];

  constructor(
    items: readonly MenuItemOptions[],
    owner: MenuOwner,
    /** The menu bar or context menu that this one belongs to. */
    readonly root: Menu | null = null,
  ) {
    // The outermost menu has no root and hands itself down; a nested one passes on the root it was
    // given.
    this.items = items.map((options) => new MenuItem(options, owner, root ?? this));
  }

  find(id: string): MenuItem | null {
    return this.findWhere((item) => item.id === id);
  }

  /**
   * Searches depth first and returns the first match: an item comes before its submenu, and that
   * before the next item.
   */
  findWhere(matches: (item: MenuItem) => boolean): MenuItem | null {
    for (const item of this.items) {
      const found = matches(item) ? item : item.submenu?.findWhere(matches);
      if (found) return found;
    }
    return null;
  }
}

/**
 * Shared by all menus and never reset, so a rebuilt menu gets new numbers. An item takes its
 * number before its submenu is built, so it is lower than those inside.
 */
let lastNumber = 0;

export class MenuItem implements HostMenuItem {
  /** Names the item among those of all menus. */
  readonly number = ++lastNumber;
  readonly id: string;
  readonly type: "command" | "separator" | "submenu";
  readonly label: string;
  readonly accelerator: string | null;
  readonly submenu: Menu | null;
  #enabled: boolean;
  #visible: boolean;
  readonly #run: () => void;
  readonly #changed: () => void;

  constructor(options: MenuItemOptions, owner: MenuOwner, root: Menu) {
    const {
      id = "",
      label,
      accelerator,
      enabled,
      visible,
      submenu,
      click,
    } = complete(options, owner);
    this.id = id;
    this.label = label;
    this.accelerator = accelerator ?? null;
    this.submenu = submenu ? new Menu(submenu, owner, root) : null;
    // Read from the original options, because complete has already turned a separator into a plain
    // item. An empty list still makes a submenu, as for the help menu.
    this.type = options.type === "separator" ? "separator" : submenu ? "submenu" : "command";
    this.#enabled = enabled ?? true;
    this.#visible = visible ?? true;
    this.#run = click ?? (() => {});
    this.#changed = () => owner.onChange(root);
  }

  get enabled(): boolean {
    return this.#enabled;
  }

  set enabled(enabled: boolean) {
    // Setting the same value again does not bother the owner.
    if (enabled === this.#enabled) return;
    this.#enabled = enabled;
    this.#changed();
  }

  get visible(): boolean {
    return this.#visible;
  }

  set visible(visible: boolean) {
    if (visible === this.#visible) return;
    this.#visible = visible;
    this.#changed();
  }

  click(): void {
    // Separators, submenus and disabled items ignore a click; being hidden does not stop one.
    if (this.#enabled && this.type === "command") this.#run();
  }
}

/**
 * The descriptions without a type, which are the shell's own commands and submenus.
 */
type PlainItem = Extract<MenuItemOptions, { type?: undefined }>;

/** Turns separators and standard items into plain ones. */
function complete(options: MenuItemOptions, owner: MenuOwner): PlainItem {
  if (options.type === undefined) return options;
  if (options.type === "separator") return { id: options.id, label: "" };
  return completeStandard(options, owner);
}

function completeStandard(options: StandardMenuItem, owner: MenuOwner): PlainItem {
  const { type, id, enabled, visible } = options;
  if (isStandardMenu(type)) {
    // The items are handed on as they are; the Menu built from them completes the standard ones in
    // turn. The shell's own go before and after them.
    const { label, items } = standardMenus[type];
    return {
      id: id ?? type,
      label: options.label ?? (label === null ? owner.applicationName : t(label)),
      enabled,
      visible,
      submenu: [...(options.before ?? []), ...items, ...(options.after ?? [])],
    };
  }
  const { label, accelerator } = standardCommands[type];
  return {
    id: id ?? type,
    label: options.label ?? t(label),
    accelerator,
    enabled,
    visible,
    click: () => owner.runCommand(type),
  };
}
