/*
 * Shows the names of the menus as buttons and opens the menu that belongs to one by mouse, by
 * command or by the arrow keys. `openIndex` tells which menu is open and is null when none is;
 * `openAt` sets it and the menu's `closed` callback clears it. The popup itself, its closing and
 * its keys are left to `openMenu`.
 */
import type { FrameMenuItem } from "../../wire.ts";
import { closeMenu, openMenu } from "./menu.ts";
import { returnFocus } from "./views.ts";

const bar = document.querySelector<HTMLElement>("#menu-bar")!;
let menus: FrameMenuItem[] = [];
let openIndex: number | null = null;
let choose: (item: FrameMenuItem) => void = () => {};

export function setUpMenuBar(onChoose: (item: FrameMenuItem) => void): void {
  choose = onChoose;
  bar.addEventListener("mousedown", (event) => event.target === bar && closeMenu());
}

/** Shows the menus' names; a menu that is open stays as it was until it is opened again. */
export function setMenuBar(items: FrameMenuItem[]): void {
  menus = items;
  const shown = [...bar.children].map((button) => button.textContent);
  // With equal names the buttons stay, but `menus` is already new, so the next opening shows the
  // new items.
  if (items.map(({ label }) => label).join("\n") === shown.join("\n")) return;
  if (openIndex !== null) closeMenu();
  bar.replaceChildren(...items.map(createName));
}

/** Opens the first menu, as F10 does in most programs. */
export function openMenuBar(): void {
  if (menus.length) openAt(0, true);
}

function createName({ label }: FrameMenuItem, index: number): HTMLElement {
  const button = document.createElement("button");
  button.role = "menuitem";
  button.ariaHasPopup = "menu";
  button.tabIndex = -1;
  button.textContent = label;
  button.addEventListener("mousedown", (event) => {
    // The view keeps the focus until the menu takes it.
    event.preventDefault();
    if (openIndex === index) closeMenu();
    else openAt(index, false);
  });
  button.addEventListener("mouseenter", () => {
    // Once one menu is open, pointing at another name is enough to switch to it.
    if (openIndex !== null && openIndex !== index) openAt(index, false);
  });
  return button;
}

function openAt(index: number, withFirstItem: boolean): void {
  const button = bar.children[index] as HTMLElement;
  const { left, bottom } = button.getBoundingClientRect();
  openMenu(
    menus[index]?.submenu ?? [],
    { x: left, y: bottom + 2 },
    {
      withFirstItem,
      choose,
      closed() {
        button.ariaExpanded = null;
        openIndex = null;
        returnFocus();
      },
      // Goes round at both ends: with three menus, left from the first gives (0 - 1 + 3) % 3 = 2,
      // the last one.
      leave: (offset) => openAt((index + offset + menus.length) % menus.length, true),
    },
  );
  // Must follow `openMenu`, which first closes the former menu, and that one's `closed` sets the
  // index to null.
  openIndex = index;
  button.ariaExpanded = "true";
}
