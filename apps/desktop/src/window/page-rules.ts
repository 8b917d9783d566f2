import { basename, dirname } from "node:path";
import type { DesktopHost, HostPage } from "@sievelab/desktop-host";
import { TOOLBAR_TOOLTIP_WINDOW } from "@sievelab/shared";
import { reportError } from "../crash-reports/report-error.ts";
import { showContextMenu } from "./context-menu.ts";

/** The height of the strip in which the toolbar's tooltips are drawn, in CSS pixels. */
const TOOLTIP_STRIP_HEIGHT = 128;

/** Who does what a page may not do by itself. */
export interface PageRules {
  host: DesktopHost;
  getUpstream: () => string | null;
  openLink: (
    address: string,
    page: HostPage,
    destination?: "new-tab" | "current-tab",
  ) => Promise<void>;
  openTab: (url: string) => Promise<void>;
  openFile: (path: string) => void;
  dismissTooltip: () => void;
}

/**
 * Sets what a page may do by itself: it never leaves its address and opens no windows. Only the
 * shell page may have its tooltips drawn over the others.
 */
export function applyPageRules(page: HostPage, role: "shell" | "tab", rules: PageRules): void {
  const { host, getUpstream, openLink, openTab, openFile, dismissTooltip } = rules;
  const report = (error: unknown) => reportError(host, error);
  page.on("navigationRequested", (event) => {
    event.cancel();
    openLink(event.address, page, "current-tab").catch(report);
  });
  page.on("windowRequested", (request) => {
    const { address, frameName } = request;
    const isTooltip = address === "about:blank" && frameName === TOOLBAR_TOOLTIP_WINDOW;
    if (role === "shell" && isTooltip) {
      request.allowTooltip({ height: Math.ceil(TOOLTIP_STRIP_HEIGHT * page.zoomFactor) });
    } else {
      openLink(address, page).catch(report);
    }
  });
  page.on("keyPressed", ({ key, composing }) => {
    if (key === "Escape" && !composing) dismissTooltip();
  });
  page.on("filesDropped", ({ paths }) => {
    for (const path of paths) openFile(path);
  });
  page.on("downloaded", ({ path }) => {
    const place = path === null ? null : { folder: basename(dirname(path)), name: basename(path) };
    page.send("desktop:downloaded", place);
  });
  page.on("contextMenuRequested", (request) =>
    showContextMenu(host, request, getUpstream(), openTab),
  );
}
