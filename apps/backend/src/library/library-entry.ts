import type { LibraryTexts } from "@sievelab/schemas";
import type { Queries } from "../database/tables.ts";

/** Makes a text comparable, without line ends and what else PostgreSQL or a search stumbles over. */
export const toSearchText = (text: string) => text.toLowerCase().replace(/\p{Cc}/gu, " ");

/**
 * Brings an entry up to date with its workspace's newest version, and with those of its texts that are new.
 * Without an entry nothing happens.
 */
export async function updateLibraryEntry(
  queries: Queries,
  fragment: string,
  texts: Partial<LibraryTexts> = {},
  changedAt = Date.now(),
): Promise<void> {
  const entry = await queries
    .selectFrom("libraryEntries")
    .select(["title", "description", "author"])
    .where("fragment", "=", fragment)
    .executeTakeFirst();
  if (!entry) return;
  const current = await describeEntry(queries, fragment, { ...entry, ...texts });
  await queries
    .updateTable("libraryEntries")
    .set({ ...current, changedAt })
    .where("fragment", "=", fragment)
    .execute();
}

/** Publishes a workspace, also when an earlier attempt has done so. */
export async function createLibraryEntry(
  queries: Queries,
  fragment: string,
  texts: LibraryTexts,
  publishedAt = Date.now(),
) {
  const entry = { ...(await describeEntry(queries, fragment, texts)), changedAt: publishedAt };
  await queries
    .insertInto("libraryEntries")
    .values({ fragment, ...entry, publishedAt })
    .onConflict((published) => published.column("fragment").doUpdateSet(entry))
    .execute();
}

/** Gives the columns that follow from an entry's texts and its newest version. */
async function describeEntry(queries: Queries, fragment: string, texts: LibraryTexts) {
  const { version, editorMode, pattern } = await queries
    .selectFrom("versions")
    .select(["version", "editorMode", "pattern"])
    .where("fragment", "=", fragment)
    .orderBy("version", "desc")
    .executeTakeFirstOrThrow();
  const { regex = "", flavor = null } = pattern ? JSON.parse(pattern) : {};
  const { title, description, author } = texts;
  // The title has the first line for itself.
  const searchText = `${toSearchText(title)}\n${toSearchText(`${description} ${regex}`)}`;
  return { title, description, author, version, editorMode, flavor, searchText };
}
