import { inTransaction } from "../database/open-database.ts";
import type { Database } from "../database/tables.ts";

/**
 * Takes into the only account what was saved without one. The entries of the library are nobody's: they
 * came with the program.
 */
export async function adoptWorkspaces(database: Database): Promise<void> {
  await inTransaction(database, async (queries) => {
    const { id: userId } = await queries.selectFrom("users").select("id").executeTakeFirstOrThrow();
    const adopted = await queries
      .updateTable("workspaces")
      .set({ ownerId: userId })
      .where("ownerId", "is", null)
      .where("fragment", "not in", queries.selectFrom("libraryEntries").select("fragment"))
      .returning("fragment")
      .execute();
    for (const { fragment } of adopted) {
      const newest = await queries
        .selectFrom("versions")
        .select(["version", "savedAt as addedAt"])
        .where("fragment", "=", fragment)
        .orderBy("version", "desc")
        .executeTakeFirstOrThrow();
      await queries
        .insertInto("personalDetails")
        .values({ userId, fragment, ...newest })
        .onConflict((known) => known.columns(["userId", "fragment"]).doNothing())
        .execute();
    }
  });
}
