import { isDeepStrictEqual } from "node:util";
import { inTransaction } from "../../database/open-database.ts";
import type { Database, Queries } from "../../database/tables.ts";
import { addVersion, createWorkspace, toColumns } from "../../workspaces/versions.ts";
import { createLibraryEntry, updateLibraryEntry } from "../library-entry.ts";
import { firstEntries } from "./first-entries.ts";

/**
 * Fills the library of a server that nobody has used yet; later its user may have emptied it. What is still
 * there as it came with an earlier version of the program becomes what it is in this one.
 */
export async function addFirstEntries(database: Database): Promise<void> {
  const user = await database.selectFrom("users").select("id").limit(1).executeTakeFirst();
  const workspace = await database
    .selectFrom("workspaces")
    .select("fragment")
    .limit(1)
    .executeTakeFirst();
  if (user || workspace) {
    // On a full disk the earlier ones stay, and all else can still be opened.
    await inTransaction(database, renewEntries).catch((error) => console.warn(error.message));
    return;
  }
  const now = Date.now();
  await inTransaction(database, async (queries) => {
    for (const [index, { title, description, workspace }] of firstEntries.entries()) {
      const fragment = await createWorkspace(queries, null, "public");
      await addVersion(queries, fragment, null, workspace);
      // Of entries without votes the newest come first: so they keep their order.
      const texts = { title, description, author: "SieveLab" };
      await createLibraryEntry(queries, fragment, texts, now - index);
    }
  });
}

/**
 * Nobody owns what came with the program, and whoever changes it leaves a new version or time. An entry is
 * known by its title: with another one it would stay as it is.
 */
async function renewEntries(queries: Queries): Promise<void> {
  const untouched = await queries
    .selectFrom("libraryEntries")
    .innerJoin("workspaces", "workspaces.fragment", "libraryEntries.fragment")
    .innerJoin("versions", "versions.fragment", "libraryEntries.fragment")
    .select(["libraryEntries.fragment", "title", "description", "author", "publishedAt"])
    .select(["pattern", "content"])
    .where("ownerId", "is", null)
    .where("lastVersion", "=", 1)
    .whereRef("changedAt", "=", "publishedAt")
    .execute();
  for (const { fragment, author, publishedAt, ...stored } of untouched) {
    const entry = firstEntries.find(({ title }) => title === stored.title);
    if (!entry) continue;
    const { title, description } = entry;
    const columns = toColumns(entry.workspace);
    const { pattern, content } = columns;
    if (isDeepStrictEqual(stored, { title, description, pattern, content })) continue;
    await queries.updateTable("versions").set(columns).where("fragment", "=", fragment).execute();
    await updateLibraryEntry(queries, fragment, { title, description, author }, publishedAt);
  }
}
