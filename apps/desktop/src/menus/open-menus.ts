/*
 * Describes the menu items that open something new or a recent document, as plain options that the
 * caller turns into real menus. createOpenMenus reads the recent documents once and shapes them
 * for the File menu, the dock and the jump list. The result is a snapshot: after a change of
 * language or history it has to be created again. Clicks lead back out through dispatch or to the
 * recent documents.
 */
import type { MenuItemOptions } from "@sievelab/desktop-host";
import { t } from "@sievelab/translations";
import { DESKTOP_ACTIONS, type DesktopLaunch } from "../app/launches.ts";
import {
  DOCUMENT_KINDS,
  type DocumentKind,
  type RecentDocuments,
  type RecentEntry,
} from "../files/recent-documents.ts";

export interface RecentSection {
  kind: DocumentKind;
  label: string;
  entries: RecentEntry[];
}

export interface OpenMenus {
  /** The commands that open something new. */
  actions: MenuItemOptions[];
  /** The submenu of recent documents in the File menu. */
  openRecent: MenuItemOptions;
  /** The same as two submenus for the dock. */
  dockRecent: MenuItemOptions[];
  /**
   * Holds empty kinds too, in the order of DOCUMENT_KINDS. The jump list relies on files coming
   * first and workspaces second.
   */
  sections: RecentSection[];
}

/**
 * Functions rather than texts, so that t runs when a menu is built and not once when the module
 * loads.
 */
const SECTION_TEXTS: Record<DocumentKind, { getLabel: () => string; getClearLabel: () => string }> =
  {
    file: { getLabel: () => t("Recent Files"), getClearLabel: () => t("Clear Recent Files") },
    workspace: {
      getLabel: () => t("Recent Workspaces"),
      getClearLabel: () => t("Clear Recent Workspaces"),
    },
  };

/** Describes everything in the menus that opens a tab, a file or a workspace. */
export function createOpenMenus(
  documents: RecentDocuments,
  platform: string,
  dispatch: (launch: DesktopLaunch) => void,
): OpenMenus {
  const separator: MenuItemOptions = { type: "separator" };
  const toItems = ({ entries }: RecentSection): MenuItemOptions[] =>
    entries.map(({ path, label }) => ({
      // Windows takes a single "&" for the mark of an access key.
      label: platform === "win32" ? label.replaceAll("&", "&&") : label,
      // Workspaces are opened with the same "file" launch; only the path tells them apart.
      click: () => dispatch({ type: "file", path }),
    }));
  const toClearItem = ({ kind }: RecentSection): MenuItemOptions => ({
    id: `clear-recent-${kind}`,
    label: SECTION_TEXTS[kind].getClearLabel(),
    click: () => documents.clear(kind),
  });

  // Labels stay unescaped here because the jump list uses them as they are; only toItems doubles
  // the "&".
  const sections = DOCUMENT_KINDS.map((kind) => ({
    kind,
    label: SECTION_TEXTS[kind].getLabel(),
    entries: documents.entries(kind),
  }));
  // The File menu drops empty kinds, while the dock keeps their submenus and disables them.
  const populated = sections.filter((section) => section.entries.length > 0);
  return {
    actions: DESKTOP_ACTIONS.map(({ id, getLabel, accelerator }) => ({
      id,
      label: getLabel(),
      accelerator,
      click: () => dispatch({ type: id }),
    })),
    openRecent: {
      id: "open-recent",
      label: t("Open Recent"),
      enabled: populated.length > 0,
      submenu: [
        ...populated.flatMap((section) => [
          { label: section.label, enabled: false },
          ...toItems(section),
          separator,
        ]),
        ...populated.map(toClearItem),
      ],
    },
    dockRecent: sections.map((section) => ({
      id: `recent-${section.kind}`,
      label: section.label,
      enabled: section.entries.length > 0,
      submenu: [...toItems(section), separator, toClearItem(section)],
    })),
    sections,
  };
}
