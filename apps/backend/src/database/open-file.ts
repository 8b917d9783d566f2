import { copyFileSync, renameSync, rmSync } from "node:fs";
import { openDatabase } from "./open-database.ts";
import { isDamage } from "./rescue-rows.ts";
import { CHANGES, getSize, setAside } from "./set-aside.ts";
import type { Database } from "./tables.ts";

/**
 * Opens the database in a person's own file. A damaged one is set aside at the place that `damaged` tells,
 * and a new one begun; a newer version's stays where it is, and cannot be opened.
 */
export async function openFile(
  path: string,
): Promise<{ database: Database; damaged: string | null }> {
  try {
    return { database: await openWithChanges(path), damaged: null };
  } catch (error) {
    if (!isDamage(error)) throw error;
    const damaged = setAside(path);
    return { database: await openDatabase(path), damaged };
  }
}

/**
 * What a program that was killed has left beside the file belongs to it, unless somebody has put an older
 * copy in its place. Only trying tells, and changes the file.
 */
async function openWithChanges(path: string): Promise<Database> {
  const hasChanges = CHANGES.some((end) => getSize(path + end));
  if (!hasChanges || !getSize(path)) return openSound(path);
  const copy = `${path}.copy`;
  copyFileSync(path, copy);
  try {
    return await openSound(path);
  } catch (error) {
    if (!isDamage(error)) throw error;
    setAside(path);
    renameSync(copy, path);
    return await openSound(path);
  } finally {
    rmSync(copy, { force: true });
  }
}

/** Opens a database that may be new, but not one that something has emptied. */
export async function openSound(path: string): Promise<Database> {
  if (getSize(path) === 0) throw Object.assign(new Error("Empty"), { code: "SQLITE_NOTADB" });
  return openDatabase(path);
}
