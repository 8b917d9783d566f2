import { randomUUID } from "node:crypto";
import { renameSync, statSync } from "node:fs";
import { t } from "@sievelab/translations";
import { NewerDatabaseError, openDatabase } from "./open-database.ts";
import type { Database } from "./tables.ts";

/** What the database engine keeps beside its file. */
const COMPANIONS = ["", "-wal", "-shm"];

/**
 * Opens the database in a person's own file. One that cannot be used is kept under another name, and a
 * new one begun; `warning` then says where it is.
 */
export async function openFile(
  path: string,
): Promise<{ database: Database; warning: string | null }> {
  try {
    if (statSync(path, { throwIfNoEntry: false })?.size === 0) throw new EmptiedFileError();
    return { database: await openDatabase(path), warning: null };
  } catch (error) {
    const isNewer = error instanceof NewerDatabaseError;
    if (!isNewer && !isDamage(error)) throw error;
    const preserved = `${path}.unreadable-${randomUUID()}`;
    for (const end of COMPANIONS) {
      if (statSync(path + end, { throwIfNoEntry: false })) renameSync(path + end, preserved + end);
    }
    const warning = isNewer
      ? t(
          "A newer version of SieveLab made your saved workspaces. They are preserved at:\n{1}",
          preserved,
        )
      : t("Your saved workspaces are damaged. They are preserved at:\n{1}", preserved);
    return { database: await openDatabase(path), warning };
  }
}

class EmptiedFileError extends Error {}

/** Anything else may pass: a full disk, a file that another program holds. */
function isDamage(error: unknown): boolean {
  if (error instanceof EmptiedFileError) return true;
  const code = error instanceof Error && "code" in error ? String(error.code) : "";
  return /^SQLITE_(CORRUPT|NOTADB)/.test(code);
}
