import { join, resolve, sep } from "node:path";
import { pathToFileURL } from "node:url";
import type { HostSession } from "@sievelab/desktop-host";

/** What every page of the editor may load and run. */
export const EDITOR_CONTENT_SECURITY_POLICY = [
  "default-src 'self'",
  "script-src 'self' 'unsafe-eval'",
  "worker-src 'self' blob:",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' https: data: blob:",
  "connect-src 'self' https: blob:",
  "object-src 'none'",
  "frame-src 'none'",
  "frame-ancestors 'none'",
  "base-uri 'self'",
  "form-action 'self'",
].join("; ");

/** Maps a request path to a file inside the folder; null for a path that leads out of it. */
export function getLocalAssetPath(folder: string, pathname: string): string | null {
  const decoded = decodeURIComponent(pathname);
  if (/[\\\0]/.test(decoded)) return null;
  const root = resolve(folder);
  const path = join(root, decoded);
  return path.startsWith(root + sep) ? path : null;
}

/** Answers with a file of the built pages. */
export async function servePageFile(
  session: HostSession,
  request: Request,
  path: string,
): Promise<Response> {
  let file: Response;
  try {
    file = await session.fetch(pathToFileURL(path).href, {
      method: request.method,
      signal: request.signal,
    });
  } catch {
    return new Response("Bundled asset not found. Build the desktop editor first.", {
      status: 404,
    });
  }
  const headers = new Headers(file.headers);
  headers.set("document-isolation-policy", "isolate-and-require-corp");
  headers.set("cross-origin-embedder-policy", "require-corp");
  headers.set("content-security-policy", EDITOR_CONTENT_SECURITY_POLICY);
  return new Response(file.body, { status: file.status, headers });
}
