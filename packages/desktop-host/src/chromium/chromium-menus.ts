import type {
  HostMenu,
  HostMenus,
  KeyPress,
  MenuItemOptions,
  StandardCommand,
} from "../desktop-host.ts";
import { Menu, type MenuItem } from "../shared/menu.ts";
import { formatAccelerator, matchesAccelerator } from "./accelerators.ts";
import type { FrameMenuItem } from "./wire.ts";

/** Menus that the framing pages draw. */
export class ChromiumMenus implements HostMenus {
  readonly #applicationName: string;
  readonly #runCommand: (command: StandardCommand) => void;
  readonly #showBar: (items: FrameMenuItem[]) => void;
  #bar: Menu | null = null;
  #popup: Menu | null = null;
  #isUpdating = false;

  constructor(
    applicationName: string,
    runCommand: (command: StandardCommand) => void,
    showBar: (items: FrameMenuItem[]) => void,
  ) {
    this.#applicationName = applicationName;
    this.#runCommand = runCommand;
    this.#showBar = showBar;
  }

  create(items: readonly MenuItemOptions[]): Menu {
    return new Menu(items, {
      applicationName: this.#applicationName,
      runCommand: this.#runCommand,
      onChange: (menu) => {
        if (menu === this.#bar) this.#updateBar();
      },
    });
  }

  setMenuBar(menu: HostMenu): void {
    this.#bar = menu as Menu;
    this.#updateBar();
  }

  /** The menu bar as a window draws it. */
  getBar(): FrameMenuItem[] {
    return this.#bar ? toFrameItems(this.#bar) : [];
  }

  /** Keeps a context menu until the next one, so that its items can be clicked. */
  showPopup(menu: HostMenu): FrameMenuItem[] {
    this.#popup = menu as Menu;
    return toFrameItems(this.#popup);
  }

  click(number: number): void {
    const isClicked = (item: MenuItem) => item.number === number;
    (this.#bar?.findWhere(isClicked) ?? this.#popup?.findWhere(isClicked))?.click();
  }

  /** Runs the command of the menu bar that has these keys; false when there is none. */
  pressKey(press: KeyPress): boolean {
    const item = this.#bar?.findWhere(
      ({ accelerator, enabled, visible }) =>
        accelerator !== null && enabled && visible && matchesAccelerator(accelerator, press),
    );
    item?.click();
    return Boolean(item);
  }

  /** Many items change at once; one message to the windows is enough. */
  #updateBar(): void {
    if (this.#isUpdating) return;
    this.#isUpdating = true;
    queueMicrotask(() => {
      this.#isUpdating = false;
      this.#showBar(this.getBar());
    });
  }
}

function toFrameItems(menu: Menu): FrameMenuItem[] {
  return menu.items
    .filter((item) => item.visible)
    .map(({ number, type, label, accelerator, enabled, submenu }) => ({
      number,
      type,
      label,
      keys: accelerator ? formatAccelerator(accelerator) : "",
      enabled,
      submenu: submenu ? toFrameItems(submenu) : [],
    }));
}
