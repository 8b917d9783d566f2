/*
 * Gives one user the workspaces that have no owner and no library entry, and puts them in that
 * user's personal details. Both writes share one transaction and one condition.
 */
import { inTransaction } from "../database/open-database.ts";
import type { Database } from "../database/tables.ts";

/**
 * Takes into the only account what was saved without one. The entries of the library are nobody's: they
 * came with the program.
 */
export async function adoptWorkspaces(database: Database): Promise<void> {
  await inTransaction(database, async (queries) => {
    // Throws before anything is written when there is no user.
    const { id: userId } = await queries.selectFrom("users").select("id").executeTakeFirstOrThrow();
    const saved = queries.selectFrom("workspaces").select("fragment").where("ownerId", "is", null);
    const published = queries.selectFrom("libraryEntries").select("fragment");
    // This is a query and not a result: each statement below runs it anew as a subquery.
    const adopted = saved.where("fragment", "not in", published);
    // A workspace with versions 1 to 3 gets one row, with version 3 and the latest time of saving.
    // A row that the user already has stays as it is.
    await queries
      .insertInto("personalDetails")
      .columns(["userId", "fragment", "version", "addedAt"])
      .expression((query) =>
        query
          .selectFrom("versions")
          .select((row) => [
            row.val(userId).as("userId"),
            "fragment",
            row.fn.max("version").as("version"),
            row.fn.max("savedAt").as("addedAt"),
          ])
          .where("fragment", "in", adopted)
          .groupBy("fragment"),
      )
      .onConflict((known) => known.columns(["userId", "fragment"]).doNothing())
      .execute();
    // Has to come last: once the owner is set, `adopted` no longer finds these workspaces.
    await queries
      .updateTable("workspaces")
      .set({ ownerId: userId })
      .where("fragment", "in", adopted)
      .execute();
  });
}
