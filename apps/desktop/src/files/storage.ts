import { constants, open } from "node:fs/promises";
import { t } from "@sievelab/translations";
import { withAnswer } from "./with-answer.ts";

/**
 * Reads a regular file whole; anything else, such as a folder or a pipe, is refused at once, and so
 * is a file of more than `maxBytes`.
 */
export async function readTextFile(
  path: string,
  maxBytes = Number.POSITIVE_INFINITY,
): Promise<string> {
  // Without O_NONBLOCK, opening a pipe waits until somebody writes to it.
  const flags = constants.O_RDONLY | constants.O_NONBLOCK;
  const file = await withAnswer(path, () => open(path, flags));
  try {
    const stats = await withAnswer(path, () => file.stat());
    if (!stats.isFile()) throw new Error(t("This path does not point to a regular file."));
    if (stats.size > maxBytes) throw new Error(t("This file is too large to open."));
    return await withAnswer(path, () => file.readFile("utf8"), stats.size);
  } finally {
    // Not awaited: it ends only after a read that may never do so.
    file.close().catch(() => {});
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
