/*
 * Describes the standard commands and menus as data, from which the menu code fills in items that
 * the shell names only by type. Labels are keys for the translations and are looked up when a menu
 * is built, not when these tables load. Menus refer to commands by type, so a command's label and
 * accelerator stand in one place.
 */
import type { TextKey } from "@sievelab/translations";
import type { MenuItemOptions, StandardCommand, StandardMenu } from "../desktop-host.ts";

/** The commands that the host itself carries out. */
export const standardCommands: Record<StandardCommand, { label: TextKey; accelerator?: string }> = {
  undo: { label: "Undo // in the Edit menu", accelerator: "CmdOrCtrl+Z" },
  redo: { label: "Redo", accelerator: "CmdOrCtrl+Shift+Z" },
  cut: { label: "Cut", accelerator: "CmdOrCtrl+X" },
  copy: { label: "Copy", accelerator: "CmdOrCtrl+C" },
  paste: { label: "Paste", accelerator: "CmdOrCtrl+V" },
  selectAll: { label: "Select All", accelerator: "CmdOrCtrl+A" },
  resetZoom: { label: "Actual Size", accelerator: "CmdOrCtrl+0" },
  zoomIn: { label: "Zoom In", accelerator: "CmdOrCtrl+Plus" },
  zoomOut: { label: "Zoom Out", accelerator: "CmdOrCtrl+-" },
  toggleFullScreen: { label: "Full Screen", accelerator: "F11" },
  toggleDeveloperTools: { label: "Toggle Developer Tools", accelerator: "CmdOrCtrl+Shift+I" },
  minimise: { label: "Minimize" },
  quit: { label: "Quit", accelerator: "CmdOrCtrl+Q" },
};

/** The menus that a program usually has; a null label stands for the application's name. */
export const standardMenus: Record<
  StandardMenu,
  { label: TextKey | null; items: readonly MenuItemOptions[] }
> = {
  applicationMenu: { label: null, items: [{ type: "quit" }] },
  editMenu: {
    label: "Edit",
    items: [
      { type: "undo" },
      { type: "redo" },
      { type: "separator" },
      { type: "cut" },
      { type: "copy" },
      { type: "paste" },
      { type: "separator" },
      { type: "selectAll" },
    ],
  },
  windowMenu: { label: "Window", items: [{ type: "minimise" }] },
  helpMenu: { label: "Help", items: [] },
};

/**
 * Tells the two kinds apart by the keys of the menu table: editMenu is a menu, undo is not. The
 * kinds must not share a name, since whatever is not a menu is then looked up among the commands.
 */
export function isStandardMenu(type: StandardMenu | StandardCommand): type is StandardMenu {
  return type in standardMenus;
}
