/*
 * Builds one list of menu items as an element in a given layer and handles its mouse and keys. A
 * submenu is another instance in the same layer, and each popup keeps at most one open. Choosing
 * and closing go straight to the actions that the opener gave, while leaving sideways passes
 * through the parent popup, which may handle it itself. The constructor shows the popup at once;
 * the focus is given separately through `focus`.
 */
import type { FrameMenuItem } from "../../wire.ts";

export interface Place {
  x: number;
  y: number;
  /** Where the menu's right side may go when there is no room to the right of `x`. */
  otherX?: number;
}

export interface PopupActions {
  choose(item: FrameMenuItem): void;
  close(): void;
  /** The arrow keys left the popup sideways. */
  leave(offset: -1 | 1): void;
}

/** One list of menu items. A submenu is a popup of its own, later in the same layer. */
export class MenuPopup {
  readonly #layer: HTMLElement;
  readonly #actions: PopupActions;
  readonly #element = document.createElement("div");
  /**
   * Holds the items in the order shown. Separators are left out, so the arrow keys skip them.
   */
  readonly #items = new Map<HTMLElement, FrameMenuItem>();
  #submenu: { popup: MenuPopup; button: HTMLElement } | null = null;

  constructor(layer: HTMLElement, items: FrameMenuItem[], place: Place, actions: PopupActions) {
    this.#layer = layer;
    this.#actions = actions;
    this.#element.className = "menu-popup";
    this.#element.role = "menu";
    this.#element.tabIndex = -1;
    for (const item of items) this.#element.append(this.#createItem(item));
    this.#element.addEventListener("keydown", (event) => {
      // Otherwise Enter would also click the focused button and Tab would move the focus. Keys in
      // a submenu do not come here, since its element lies beside this one and not in it.
      event.preventDefault();
      this.#pressKey(event.key);
    });
    layer.append(this.#element);
    // Only an element in the document has a size to measure, so this comes after `append`.
    putInside(this.#element, place);
  }

  /** Without a first item the keys work too, from outside the list. */
  focus(withFirstItem: boolean): void {
    const [first] = this.#items.keys();
    (withFirstItem && first ? first : this.#element).focus();
  }

  #createItem(item: FrameMenuItem): HTMLElement {
    if (item.type === "separator") {
      return Object.assign(document.createElement("hr"), { className: "menu-separator" });
    }
    const button = createButton(item);
    this.#items.set(button, item);
    button.addEventListener("click", () => this.#press(button, item));
    button.addEventListener("mousemove", ({ movementX, movementY }) => {
      // A menu that opens beneath a resting pointer gets such events too.
      if (movementX !== 0 || movementY !== 0) this.#pointAt(button, item);
    });
    return button;
  }

  #pointAt(button: HTMLElement, item: FrameMenuItem): void {
    if (button.matches(":focus")) return;
    button.focus();
    // Coming back from the submenu to its own button moves the focus but leaves the submenu open.
    if (this.#submenu?.button === button) return;
    this.#closeSubmenu();
    if (item.type === "submenu" && item.enabled) this.#openSubmenu(button, item);
  }

  #press(button: HTMLElement, item: FrameMenuItem): void {
    if (!item.enabled) return;
    // Keys and clicks move the focus into the submenu, whereas pointing at the button only shows
    // it.
    if (item.type === "submenu") this.#openSubmenu(button, item).focus(true);
    else this.#actions.choose(item);
  }

  #pressKey(key: string): void {
    // Nothing is found while the popup itself has the focus; Enter and space then do nothing.
    const button = [...this.#items.keys()].find((element) => element.matches(":focus"));
    const item = button && this.#items.get(button);
    const press = () => button && item && this.#press(button, item);
    const keys: Record<string, () => void> = {
      ArrowDown: () => this.#moveFocus(button, 1),
      ArrowUp: () => this.#moveFocus(button, -1),
      ArrowLeft: () => this.#actions.leave(-1),
      ArrowRight: () => (item?.type === "submenu" ? press() : this.#actions.leave(1)),
      Enter: press,
      " ": press,
      Escape: () => this.#actions.close(),
      Tab: () => this.#actions.close(),
    };
    keys[key]?.();
  }

  /** From the last item on to the first; from outside the list to its nearer end. */
  #moveFocus(from: HTMLElement | undefined, offset: -1 | 1): void {
    const buttons = [...this.#items.keys()];
    // With three items, down from the last gives 3 % 3 = 0, and up from the first gives -1, which
    // `at` reads as the last. Without items the remainder is NaN and nothing gets the focus.
    const next = from ? buttons.indexOf(from) + offset : offset > 0 ? 0 : -1;
    buttons.at(next % buttons.length)?.focus();
  }

  #openSubmenu(button: HTMLElement, item: FrameMenuItem): MenuPopup {
    this.#closeSubmenu();
    button.ariaExpanded = "true";
    const { left, right, top } = button.getBoundingClientRect();
    const place = { x: right, y: top - 4, otherX: left };
    const popup = new MenuPopup(this.#layer, item.submenu, place, {
      ...this.#actions,
      // Left closes just this submenu and returns to its button. Right goes on to the parent's
      // `leave`, and so through all levels to whoever opened the menu.
      leave: (offset) => {
        if (offset > 0) return this.#actions.leave(offset);
        this.#closeSubmenu();
        button.focus();
      },
    });
    this.#submenu = { popup, button };
    return popup;
  }

  #closeSubmenu(): void {
    if (!this.#submenu) return;
    const { popup, button } = this.#submenu;
    // Deeper submenus are separate elements in the layer and would stay behind if only this one
    // were removed.
    popup.#closeSubmenu();
    popup.#element.remove();
    button.ariaExpanded = null;
    this.#submenu = null;
  }
}

function createButton({ type, label, keys, enabled }: FrameMenuItem): HTMLElement {
  const button = document.createElement("button");
  button.className = "menu-item";
  button.role = "menuitem";
  // Not `disabled`, which would keep the button from taking the focus; `#press` and `#pointAt`
  // check `enabled` themselves.
  if (!enabled) button.ariaDisabled = "true";
  if (type === "submenu") button.ariaHasPopup = "menu";
  const texts = { label, end: keys };
  for (const [className, textContent] of Object.entries(texts)) {
    button.append(Object.assign(document.createElement("span"), { className, textContent }));
  }
  return button;
}

/** Keeps a menu inside the window. */
function putInside(popup: HTMLElement, { x, y, otherX = x }: Place): void {
  const { width, height } = popup.getBoundingClientRect();
  // In a window 800 wide, a menu of 200 at x = 700 would end at 904 with the margin, so its right
  // side goes to `otherX`. Without an `otherX` that is x itself, and the left side lands at 500.
  const left = x + width + 4 <= innerWidth ? x : otherX - width;
  popup.style.left = `${Math.max(4, left)}px`;
  // The outer `max` wins for a menu taller than the window: its top stays at 4 and the lower end
  // runs out of sight.
  popup.style.top = `${Math.max(4, Math.min(y, innerHeight - height - 4))}px`;
}
