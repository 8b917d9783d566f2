import type { FrameMenuItem } from "../../wire.ts";
import { openMenu } from "./menu.ts";
import { returnFocus } from "./views.ts";

const bar = document.querySelector<HTMLElement>("#menu-bar")!;
let menus: FrameMenuItem[] = [];
let open: { index: number; close: () => void } | null = null;
let choose: (item: FrameMenuItem) => void = () => {};

export function setUpMenuBar(onChoose: (item: FrameMenuItem) => void): void {
  choose = onChoose;
}

/** Shows the menus' names; a menu that is open stays as it was until it is opened again. */
export function setMenuBar(items: FrameMenuItem[]): void {
  menus = items;
  const names = items.map((item) => item.label);
  if (names.join("\n") === [...bar.children].map((button) => button.textContent).join("\n")) return;
  open?.close();
  bar.replaceChildren(...items.map((item, index) => createName(item, index)));
}

/** Opens the first menu, as F10 does in most programs. */
export function openMenuBar(): void {
  if (menus.length) openAt(0, true);
}

function createName(item: FrameMenuItem, index: number): HTMLElement {
  const button = document.createElement("button");
  button.role = "menuitem";
  button.ariaHasPopup = "menu";
  button.tabIndex = -1;
  button.textContent = item.label;
  button.addEventListener("mousedown", (event) => {
    event.preventDefault();
    if (open?.index === index) open.close();
    else openAt(index, false);
  });
  button.addEventListener("mouseenter", () => open && open.index !== index && openAt(index, false));
  return button;
}

function openAt(index: number, withKeys: boolean): void {
  open?.close();
  const button = bar.children[index] as HTMLElement;
  const { left, bottom } = button.getBoundingClientRect();
  const close = openMenu(
    menus[index]!.submenu,
    { x: left, y: bottom + 2 },
    {
      choose,
      closed() {
        button.ariaExpanded = null;
        open = null;
        returnFocus();
      },
      leave: (offset) => openAt((index + offset + menus.length) % menus.length, true),
    },
  );
  open = { index, close };
  button.ariaExpanded = "true";
  const popup = document.querySelector<HTMLElement>(".menu-popup")!;
  popup.tabIndex = -1;
  (withKeys ? popup.querySelector("button") : popup)?.focus();
}
