import { BLANK_PATH } from "./wire.ts";

/** The site of the page that frames a window's views, and the window's first title. */
export const FRAME_ORIGIN = "http://sievelab.localhost";

/** What the browser calls such a window under Wayland, where `--class` changes nothing. */
export const WAYLAND_APP_ID = `chrome-${new URL(FRAME_ORIGIN).hostname}__-Default`;

const editorOrigin = "svlb://editor";
const viewOrigin = /^http:\/\/view-\d+\.localhost(?=\/|$)/;

/**
 * Each view has a site of its own, so that it gets its own process and no view can reach into
 * another. Numbers are used again, since what the browser keeps for a page hangs on its site.
 */
export function getViewOrigin(number: number): string {
  return `http://view-${number}.localhost`;
}

/** What the browser loads for one of the shell's addresses; null when a view cannot show it. */
export function toPageUrl(address: string, origin: string): string | null {
  if (address === "about:blank") return origin + BLANK_PATH;
  if (address !== editorOrigin && !address.startsWith(`${editorOrigin}/`)) return null;
  return new URL(origin + address.slice(editorOrigin.length)).href;
}

/** The shell's address for what the browser shows; addresses outside the editor stay as they are. */
export function toAddress(url: string): string {
  if (!viewOrigin.test(url)) return url;
  const rest = url.replace(viewOrigin, "");
  return rest === BLANK_PATH ? "about:blank" : editorOrigin + rest;
}
