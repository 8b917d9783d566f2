import { stat } from "node:fs/promises";
import { basename } from "node:path";
import { pathToFileURL } from "node:url";
import type { HostSession } from "@sievelab/desktop-host";
import type { FileImportMetadata } from "@sievelab/schemas";

/** A tab's id behind this path gives the file that the tab was opened with. */
export const FILE_IMPORT_PATH = "/file-import/";

/** A file that the page of one tab may read. */
export interface FileImport {
  /** The `file:` address; the page never learns it. */
  fileUrl: string;
  metadata: FileImportMetadata;
}

export async function openFileImport(
  session: HostSession,
  path: string,
  tabId: string,
): Promise<FileImport> {
  const fileUrl = pathToFileURL(path).href;
  const [{ size }, head] = await Promise.all([
    stat(path),
    session.fetch(fileUrl, { method: "HEAD" }),
  ]);
  const type = head.headers.get("content-type") ?? "";
  return {
    fileUrl,
    metadata: { name: basename(path), type, size, url: FILE_IMPORT_PATH + tabId },
  };
}

/** Streams a tab's file to its page. The answer to a range is 200 too, with the bytes of the range. */
export async function serveFileImport(
  session: HostSession,
  request: Request,
  fileUrl: string | null,
): Promise<Response> {
  if (fileUrl === null || request.method !== "GET") return new Response(null, { status: 404 });
  const range = request.headers.get("range");
  const file = await session.fetch(fileUrl, {
    headers: range ? { range } : {},
    signal: request.signal,
  });
  return new Response(file.body, {
    headers: {
      "content-type": "application/octet-stream",
      "content-disposition": "attachment",
      "x-content-type-options": "nosniff",
      "cache-control": "no-store",
    },
  });
}
