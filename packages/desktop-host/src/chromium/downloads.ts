import type { ChromiumPage } from "./chromium-page.ts";
import type { ProtocolSession } from "./protocol.ts";

/** Tells each page where the files went that it had the browser save, and of those that were not saved. */
export function reportDownloads(
  browser: ProtocolSession,
  findPage: (frameId: string) => ChromiumPage | null,
): void {
  const pages = new Map<string, ChromiumPage>();
  browser.on("Browser.downloadWillBegin", ({ guid, frameId }) => {
    const page = findPage(frameId);
    if (page) pages.set(guid, page);
  });
  browser.on("Browser.downloadProgress", ({ guid, state, filePath }) => {
    if (state === "inProgress") return;
    const path = state === "completed" ? filePath : null;
    if (path !== undefined) pages.get(guid)?.emit("downloaded", { path });
    pages.delete(guid);
  });
  browser.post("Browser.setDownloadBehavior", { behavior: "default", eventsEnabled: true });
}
