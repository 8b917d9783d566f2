import { mkdirSync, renameSync, writeFileSync } from "node:fs";
import { constants, mkdir, open, rename, writeFile } from "node:fs/promises";
import { dirname } from "node:path";
import { t } from "@sievelab/translations";
import { explainWriteErrors } from "./file-errors.ts";

/** Only the user may read what the application writes. */
export const PRIVATE_FILE_MODE = 0o600;

/**
 * Reads a regular file whole; anything else, such as a folder or a pipe, is refused at once, and so
 * is a file of more than `maxBytes`.
 */
export async function readTextFile(
  path: string,
  maxBytes = Number.POSITIVE_INFINITY,
): Promise<string> {
  // Without O_NONBLOCK, opening a pipe waits until somebody writes to it.
  const file = await open(path, constants.O_RDONLY | constants.O_NONBLOCK);
  try {
    const stats = await file.stat();
    if (!stats.isFile()) throw new Error(t("This path does not point to a regular file."));
    if (stats.size > maxBytes) throw new Error(t("This file is too large to open."));
    return await file.readFile("utf8");
  } finally {
    await file.close();
  }
}

/** Gives undefined for what is no JSON; whoever reads a file checks its content anyway. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Replaces a file so that it always holds either its old content or all of the new one. */
export function atomicWriteAsync(path: string, contents: string | Uint8Array): Promise<void> {
  return explainWriteErrors(async () => {
    await mkdir(dirname(path), { recursive: true });
    // Flushed, or a power failure after the renaming could leave an empty file.
    await writeFile(`${path}.tmp`, contents, { mode: PRIVATE_FILE_MODE, flush: true });
    await rename(`${path}.tmp`, path);
  });
}

/** The same as `atomicWriteAsync`, for the few small files that cannot wait. */
export function atomicWrite(path: string, contents: string | Uint8Array): void {
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(`${path}.tmp`, contents, { mode: PRIVATE_FILE_MODE });
  renameSync(`${path}.tmp`, path);
}
