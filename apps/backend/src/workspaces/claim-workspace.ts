/*
 * Lets a signed-in user claim a workspace or a single version by showing its delete code. The code
 * is part of the update's condition, so the check and the claim are one statement, and no returned
 * row means that nothing fitted. Either way the claimed version then goes into the user's history.
 */
import type { WorkspaceClaim } from "@sievelab/schemas";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import type { Queries, User } from "../database/tables.ts";
import { fragmentSchema, versionSchema } from "../requests.ts";
import { secretSchema } from "../secrets.ts";
import { addToHistory, listVersions } from "./versions.ts";

const claimed = { action: v.literal("add"), permalinkFragment: fragmentSchema };

/** Takes what was saved without an account into one: a whole workspace, or a version of another's. */
export const workspaceClaimSchema = v.union([
  v.strictObject({ ...claimed, deleteCode: secretSchema }),
  v.strictObject({ ...claimed, version: versionSchema, versionDeleteCode: secretSchema }),
]);

/** A code that does not fit is answered with 403, one of somebody else's workspace with 409. */
export async function claimWorkspace(
  queries: Queries,
  user: User,
  claim: WorkspaceClaim,
): Promise<void> {
  const { permalinkFragment: fragment } = claim;
  // Only the second form of a claim has a version, so this key tells the two apart.
  if ("version" in claim) {
    // A version that already has a `savedBy` keeps it; the row still comes back, and the user gets
    // it in their history.
    const version = await queries
      .updateTable("versions")
      .set((row) => ({ savedBy: row.fn.coalesce("savedBy", row.val(user.id)) }))
      .where("fragment", "=", fragment)
      .where("version", "=", claim.version)
      .where("deleteCode", "=", claim.versionDeleteCode)
      .returning("version")
      .executeTakeFirst();
    if (!version) throw new HTTPException(403);
    return addToHistory(queries, user, fragment, claim.version);
  }
  // For user 7, an `ownerId` of null becomes 7, and 7 stays 7, so claiming twice does no harm. An
  // `ownerId` of 3 stays 3 and leads to the 409 below.
  const workspace = await queries
    .updateTable("workspaces")
    .set((row) => ({ ownerId: row.fn.coalesce("ownerId", row.val(user.id)) }))
    .where("fragment", "=", fragment)
    .where("deleteCode", "=", claim.deleteCode)
    .returning("ownerId")
    .executeTakeFirst();
  if (!workspace) throw new HTTPException(403);
  if (workspace.ownerId !== user.id) throw new HTTPException(409);
  const newest = (await listVersions(queries, fragment)).at(-1);
  if (newest) await addToHistory(queries, user, fragment, newest.version);
}
