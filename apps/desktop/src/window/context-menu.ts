/*
 * Builds the menu of a right click from two groups, one for editing and one for links, and shows
 * it through the request itself. Links into the editor can open in a new tab, and their copied
 * address is moved to the upstream server.
 */
import type { ContextMenuRequest, DesktopHost, MenuItemOptions } from "@sievelab/desktop-host";
import { EDITOR_ORIGIN, getEditorUrl } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { reportError } from "../crash-reports/report-error.ts";

/** Shows the menu of a right click in a page, if there is anything to offer. */
export function showContextMenu(
  host: DesktopHost,
  request: ContextMenuRequest,
  upstream: string | null,
  openTab: (url: string) => Promise<unknown>,
): void {
  const editItems = getEditItems(request);
  const linkItems = request.linkAddress
    ? getLinkItems(host, request.linkAddress, upstream, openTab)
    : [];
  // Needed only between two groups, so that a menu neither begins nor ends with a line.
  const separator: MenuItemOptions[] =
    editItems.length && linkItems.length ? [{ type: "separator" }] : [];
  const items = [...editItems, ...separator, ...linkItems];
  if (items.length) request.show(host.menus.create(items));
}

function getEditItems({ isEditable, selectionText, can }: ContextMenuRequest): MenuItemOptions[] {
  // A field keeps all four commands in their places and greys out what cannot be done; other text
  // offers copying or nothing.
  if (isEditable) {
    return [
      { type: "cut", enabled: can.cut },
      { type: "copy", enabled: can.copy },
      { type: "paste", enabled: can.paste },
      { type: "selectAll", enabled: can.selectAll },
    ];
  }
  return selectionText && can.copy ? [{ type: "copy" }] : [];
}

function getLinkItems(
  host: DesktopHost,
  link: string,
  upstream: string | null,
  openTab: (url: string) => Promise<unknown>,
): MenuItemOptions[] {
  // Null for a link that leads out of the editor, which is copied unchanged and gets no command to
  // open it.
  const internal = getEditorUrl(link, upstream);
  // An address inside the application means nothing elsewhere; on the server it does.
  const address = internal === null ? link : toUpstreamUrl(internal, upstream);
  // An internal link without an upstream gets no commands at all, not even the one for a new tab.
  if (address === null) return [];
  const report = (error: unknown) => reportError(host, error);
  const copy: MenuItemOptions = {
    label: t("Copy link"),
    click: () => void host.clipboard.writeText(address).catch(report),
  };
  if (internal === null) return [copy];
  return [{ label: t("Open in new tab"), click: () => void openTab(internal).catch(report) }, copy];
}

/**
 * Swaps the origin and keeps the rest of the address. The cut goes by length alone, so editorUrl
 * must begin with EDITOR_ORIGIN.
 */
function toUpstreamUrl(editorUrl: string, upstream: string | null): string | null {
  return upstream && upstream + editorUrl.slice(EDITOR_ORIGIN.length);
}
