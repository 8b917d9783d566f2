import type { HostSession } from "@sievelab/desktop-host";
import { DEFAULT_UPSTREAM } from "@sievelab/shared";
import { FILE_IMPORT_PATH, serveFileImport } from "./file-import.ts";
import { getLocalAssetPath, servePageFile } from "./page-files.ts";
import { proxySourceFile, proxyToUpstream } from "./upstream-proxy.ts";

const SOURCE_FILES_PATH = "/static/assets/sources/";

export interface LocalServer {
  session: HostSession;
  /** The folder of the built pages. */
  pagesFolder: string;
  /** The origin of the backend, or null while there is none. */
  upstream: string | null;
  /** Gives the `file:` address of the file that a tab was opened with, or null. */
  getImportFileUrl(tabId: string): string | null;
}

/** Answers a page's request at the editor's origin: its files, a tab's import, or the backend's API. */
export async function serveLocalRequest(request: Request, server: LocalServer): Promise<Response> {
  const { session, pagesFolder, upstream, getImportFileUrl } = server;
  const url = new URL(request.url);
  if (url.host !== "editor") return notFound();
  // Every address that a page is loaded at gives the same document, which finds its way itself.
  const isNavigation = request.headers.get("accept")?.startsWith("text/html");
  const pathname = isNavigation ? "/index.html" : url.pathname;

  if (pathname.startsWith(FILE_IMPORT_PATH)) {
    const tabId = pathname.slice(FILE_IMPORT_PATH.length);
    return serveFileImport(session, request, getImportFileUrl(tabId));
  }
  if (pathname.startsWith("/api/") || pathname === "/connect/providers") {
    return proxyToUpstream(session, request, upstream);
  }
  if (request.method !== "GET" && request.method !== "HEAD") {
    return new Response("Method not allowed", { status: 405 });
  }
  const file = pathname.startsWith("/static/") ? pathname : "/index.html";
  const path = getLocalAssetPath(pagesFolder, file);
  if (path === null) return notFound();
  if (pathname.startsWith(SOURCE_FILES_PATH)) {
    return proxySourceFile(session, request, upstream ?? DEFAULT_UPSTREAM);
  }
  return servePageFile(session, request, path);
}

function notFound(): Response {
  return new Response("Not found", { status: 404 });
}
