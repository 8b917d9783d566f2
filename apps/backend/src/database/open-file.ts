import { copyFileSync, renameSync, rmSync } from "node:fs";
import { NewerDatabaseError, openDatabase } from "./open-database.ts";
import { isDamage } from "./rescue-rows.ts";
import { CHANGES, getSize, getStandIn, setAside } from "./set-aside.ts";
import type { Database } from "./tables.ts";

interface OpenedFile {
  database: Database;
  path: string;
  /** Where a damaged file is kept, for which this new one was begun. */
  damaged: string | null;
  /** A newer version's file stays closed, and gets later what stands in this one. */
  isStandIn: boolean;
}

/** Opens the database in a person's own file, or another one as long as that cannot be used. */
export async function openFile(path: string): Promise<OpenedFile> {
  try {
    return { database: await openWithChanges(path), path, damaged: null, isStandIn: false };
  } catch (error) {
    if (error instanceof NewerDatabaseError) {
      return { ...(await openFile(getStandIn(path))), isStandIn: true };
    }
    if (!isDamage(error)) throw error;
    const damaged = setAside(path);
    return { database: await openDatabase(path), path, damaged, isStandIn: false };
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
