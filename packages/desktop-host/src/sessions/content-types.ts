/*
 * Finds the content type for a file name by its extension in a fixed table, whose keys are in
 * lower case.
 */
import { extname } from "node:path";

const contentTypes: Record<string, string> = {
  ".css": "text/css; charset=utf-8",
  ".csv": "text/csv; charset=utf-8",
  ".gif": "image/gif",
  ".html": "text/html; charset=utf-8",
  ".ico": "image/x-icon",
  ".jpeg": "image/jpeg",
  ".jpg": "image/jpeg",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json",
  ".map": "application/json",
  ".md": "text/markdown; charset=utf-8",
  ".mjs": "text/javascript; charset=utf-8",
  ".pdf": "application/pdf",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".webp": "image/webp",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
  ".xml": "text/xml; charset=utf-8",
  ".zip": "application/zip",
};

/** The content type that a file's extension stands for. */
export function getContentType(path: string): string {
  // photo.PNG gives image/png, since the extension is lower-cased first. Only the last extension
  // counts: a.tar.gz looks for .gz, which the table lacks, and so counts as plain bytes.
  return contentTypes[extname(path).toLowerCase()] ?? "application/octet-stream";
}
