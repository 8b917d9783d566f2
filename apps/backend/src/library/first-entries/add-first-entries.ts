import { inTransaction } from "../../database/open-database.ts";
import type { Database } from "../../database/tables.ts";
import { addVersion, createWorkspace } from "../../workspaces/versions.ts";
import { createLibraryEntry } from "../library-entry.ts";

/** Fills the library of a server that nobody has used yet; later its user may have emptied it. */
export async function addFirstEntries(database: Database): Promise<void> {
  const user = await database.selectFrom("users").select("id").limit(1).executeTakeFirst();
  const workspace = await database
    .selectFrom("workspaces")
    .select("fragment")
    .limit(1)
    .executeTakeFirst();
  if (user || workspace) return;
  const { firstEntries } = await import("./first-entries.ts");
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
