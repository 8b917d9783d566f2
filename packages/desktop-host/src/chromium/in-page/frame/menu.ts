import type { FrameMenuItem } from "../../wire.ts";
import { MenuPopup, type Place } from "./menu-popup.ts";

export interface MenuOptions {
  /** Whether the first item has the focus, as it has when keys opened the menu. */
  withFirstItem: boolean;
  choose(item: FrameMenuItem): void;
  /** The menu is gone; `choose` comes after this, if at all. */
  closed(): void;
  /** The arrow keys left the menu sideways. */
  leave?(offset: -1 | 1): void;
}

let closeOpenMenu = () => {};

/** Closes whatever menu is open. */
export function closeMenu(): void {
  closeOpenMenu();
}

/** Shows a menu over everything else. */
export function openMenu(items: FrameMenuItem[], place: Place, options: MenuOptions): void {
  closeMenu();
  const layer = document.createElement("div");
  layer.className = "menu-layer";
  const close = () => {
    if (!layer.isConnected) return;
    layer.remove();
    options.closed();
  };
  closeOpenMenu = close;
  layer.addEventListener("mousedown", (event) => event.target === layer && close());
  addEventListener("blur", close, { once: true });
  document.body.append(layer);
  const popup = new MenuPopup(layer, items, place, {
    close,
    choose(item) {
      close();
      options.choose(item);
    },
    leave: (offset) => options.leave?.(offset),
  });
  popup.focus(options.withFirstItem);
}
