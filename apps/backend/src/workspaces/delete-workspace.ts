import type { Queries } from "../database/tables.ts";
import { updateLibraryEntry } from "../library/library-entry.ts";
import { listVersions, lockWorkspace, replaceInLists } from "./versions.ts";

/**
 * Deletes what a code names: one version, or the whole workspace when `version` is null. Answers the
 * versions that are left, or null when the code names nothing.
 */
export async function deleteByCode(queries: Queries, version: number | null, deleteCode: string) {
  if (version === null) {
    const deleted = await queries
      .deleteFrom("workspaces")
      .where("deleteCode", "=", deleteCode)
      .returning("fragment")
      .executeTakeFirst();
    return deleted ? { ...deleted, versions: [] } : null;
  }
  const named = await queries
    .selectFrom("versions")
    .select("fragment")
    .where("deleteCode", "=", deleteCode)
    .where("version", "=", version)
    .executeTakeFirst();
  return named && { ...named, versions: await deleteVersion(queries, named.fragment, version) };
}

/** Deletes one version, and with the last one the workspace; answers the others. */
export async function deleteVersion(queries: Queries, fragment: string, version: number) {
  await lockWorkspace(queries, fragment);
  await queries
    .deleteFrom("versions")
    .where("fragment", "=", fragment)
    .where("version", "=", version)
    .execute();
  const versions = await listVersions(queries, fragment);
  const newest = versions.at(-1);
  if (newest) {
    await replaceInLists(queries, fragment, version, newest.version);
    await updateLibraryEntry(queries, fragment);
  } else {
    await queries.deleteFrom("workspaces").where("fragment", "=", fragment).execute();
  }
  return versions;
}
