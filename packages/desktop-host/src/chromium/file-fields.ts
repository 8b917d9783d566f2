import type { ProtocolSession } from "./protocol.ts";

/**
 * Has the fields of a page that take files open the same dialog as the menus. The browser's own one
 * takes Enter and a double click for Cancel.
 */
export function serveFileFields(
  session: ProtocolSession,
  chooseFiles: (isMultiple: boolean) => Promise<string[]>,
): void {
  session.post("Page.setInterceptFileChooserDialog", { enabled: true });
  session.on("Page.fileChooserOpened", async ({ mode, backendNodeId }) => {
    const files = await chooseFiles(mode === "selectMultiple");
    if (files.length > 0) session.post("DOM.setFileInputFiles", { files, backendNodeId });
  });
}
