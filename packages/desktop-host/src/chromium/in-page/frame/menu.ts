import type { FrameMenuItem } from "../../wire.ts";
import { noteFocus } from "./views.ts";

export interface Place {
  x: number;
  y: number;
  /** Where the menu's right side may go when there is no room to the right of `x`. */
  otherX?: number;
}

export interface MenuEvents {
  choose(item: FrameMenuItem): void;
  /** The menu is gone; `choose` was called before, if at all. */
  closed(): void;
  /** The arrow keys left the menu sideways. */
  leave?(offset: -1 | 1): void;
}

let closeOpenMenu = () => {};

/** Closes whatever menu is open. */
export function closeMenu(): void {
  closeOpenMenu();
}

/** Shows a menu over everything else; returns the operation that closes it. */
export function openMenu(items: FrameMenuItem[], place: Place, events: MenuEvents): () => void {
  closeMenu();
  noteFocus();
  const layer = document.createElement("div");
  layer.className = "menu-layer";
  const close = () => {
    if (!layer.isConnected) return;
    layer.remove();
    events.closed();
  };
  const choose = (item: FrameMenuItem) => {
    close();
    events.choose(item);
  };
  layer.addEventListener("mousedown", (event) => event.target === layer && close());
  addEventListener("blur", close, { once: true });
  document.body.append(layer);
  closeOpenMenu = close;
  addPopup(layer, items, place, { choose, close, leave: (offset) => events.leave?.(offset) });
  return close;
}

interface PopupActions {
  choose(item: FrameMenuItem): void;
  close(): void;
  leave(offset: -1 | 1): void;
}

function addPopup(
  layer: HTMLElement,
  items: FrameMenuItem[],
  place: Place,
  actions: PopupActions,
): HTMLElement {
  const popup = document.createElement("div");
  popup.className = "menu-popup";
  popup.role = "menu";
  const buttons = new Map<HTMLElement, FrameMenuItem>();
  for (const item of items) {
    if (item.type === "separator") {
      popup.append(Object.assign(document.createElement("hr"), { className: "menu-separator" }));
      continue;
    }
    const button = createButton(item);
    buttons.set(button, item);
    popup.append(button);
  }

  const closeSubmenus = () => {
    while (popup.nextElementSibling) popup.nextElementSibling.remove();
    for (const button of buttons.keys()) button.ariaExpanded = null;
  };
  const openSubmenu = (button: HTMLElement, item: FrameMenuItem): HTMLElement | null => {
    if (item.type !== "submenu" || !item.enabled) return null;
    closeSubmenus();
    button.ariaExpanded = "true";
    const { left, right, top } = button.getBoundingClientRect();
    const leave = (offset: -1 | 1) => {
      if (offset > 0) return actions.leave(offset);
      closeSubmenus();
      button.focus();
    };
    return addPopup(
      layer,
      item.submenu,
      { x: right, y: top - 4, otherX: left },
      { ...actions, leave },
    );
  };
  const press = (button: HTMLElement, item: FrameMenuItem) => {
    if (!item.enabled) return;
    if (item.type === "submenu") openSubmenu(button, item)?.querySelector("button")?.focus();
    else actions.choose(item);
  };

  const moveFocus = (offset: number) => {
    const all = [...buttons.keys()];
    const current = all.findIndex((button) => button.matches(":focus"));
    const start = current < 0 && offset < 0 ? 0 : current;
    all.at((start + offset) % all.length)?.focus();
  };
  const keys: Record<string, (button: HTMLElement | null, item: FrameMenuItem | null) => void> = {
    ArrowDown: () => moveFocus(1),
    ArrowUp: () => moveFocus(-1),
    ArrowLeft: () => actions.leave(-1),
    ArrowRight: (button, item) =>
      button && item?.type === "submenu" ? press(button, item) : actions.leave(1),
    Enter: (button, item) => button && item && press(button, item),
    " ": (button, item) => button && item && press(button, item),
    Escape: () => actions.close(),
    Tab: () => actions.close(),
  };
  popup.addEventListener("keydown", (event) => {
    event.preventDefault();
    const button =
      event.target instanceof HTMLElement && buttons.has(event.target) ? event.target : null;
    keys[event.key]?.(button, button && buttons.get(button)!);
  });
  for (const [button, item] of buttons) {
    button.addEventListener("click", () => press(button, item));
    button.addEventListener("mousemove", ({ movementX, movementY }) => {
      // A menu that opens beneath a resting pointer gets such events too.
      if (button.matches(":focus") || (movementX === 0 && movementY === 0)) return;
      button.focus();
      if (button.ariaExpanded) return;
      closeSubmenus();
      openSubmenu(button, item);
    });
  }

  layer.append(popup);
  putInside(popup, place);
  return popup;
}

function createButton(item: FrameMenuItem): HTMLElement {
  const button = document.createElement("button");
  button.className = "menu-item";
  button.role = "menuitem";
  if (!item.enabled) button.ariaDisabled = "true";
  if (item.type === "submenu") button.ariaHasPopup = "menu";
  const label = Object.assign(document.createElement("span"), {
    className: "label",
    textContent: item.label,
  });
  const end = Object.assign(document.createElement("span"), {
    className: "end",
    textContent: item.keys,
  });
  button.append(label, end);
  return button;
}

/** Keeps a menu inside the window. */
function putInside(popup: HTMLElement, { x, y, otherX = x }: Place): void {
  const { width, height } = popup.getBoundingClientRect();
  const left = x + width + 4 <= innerWidth ? x : otherX - width;
  popup.style.left = `${Math.max(4, left)}px`;
  popup.style.top = `${Math.max(4, Math.min(y, innerHeight - height - 4))}px`;
}
