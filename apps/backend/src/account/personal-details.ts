/*
 * Keeps the row that connects a person with a workspace: title, tags and favorite mark.
 * `setPersonalDetails` creates or changes it and then removes it again if nothing is left to keep.
 * It makes several queries that belong together, so callers pass it the queries of a transaction.
 */
import type { Insertable } from "kysely";
import type { Queries, Tables, User } from "../database/tables.ts";
import { openWorkspace } from "../workspaces/open-workspace.ts";
import { lockWorkspace } from "../workspaces/versions.ts";

type PersonalNotes = Pick<Insertable<Tables["personalDetails"]>, "title" | "tags" | "isFavorite">;

/** Writes what a person notes about a workspace, their own or another's that they may see. */
export async function setPersonalDetails(
  queries: Queries,
  user: User,
  fragment: string,
  notes: PersonalNotes,
): Promise<void> {
  await lockWorkspace(queries, fragment);
  // The result is not used: if the workspace cannot be opened for this user, the error ends the
  // change before anything is written.
  await openWorkspace(queries, fragment, user);
  const { version } = await queries
    .selectFrom("versions")
    .select((row) => row.fn.max("version").as("version"))
    .where("fragment", "=", fragment)
    .executeTakeFirstOrThrow();
  // For an existing row only the given notes change. Its version and `addedAt` stay, so a new
  // title does not move the workspace up the list.
  await queries
    .insertInto("personalDetails")
    .values({ userId: user.id, fragment, version, addedAt: Date.now(), ...notes })
    .onConflict((known) => known.columns(["userId", "fragment"]).doUpdateSet(notes))
    .execute();
  // Has to follow the write, since clearing the last note is what can make the row empty.
  await dropEmptyDetails(queries, user.id, fragment);
}

/** Gives the tags that a person has given a workspace. */
export async function readTags(queries: Queries, user: User, fragment: string): Promise<string[]> {
  const details = await queries
    .selectFrom("personalDetails")
    .select("tags")
    .where("userId", "=", user.id)
    .where("fragment", "=", fragment)
    .executeTakeFirst();
  // No row means no tags.
  return JSON.parse(details?.tags ?? "[]");
}

/** Takes a workspace off the lists of somebody whom nothing connects with it any more. */
async function dropEmptyDetails(queries: Queries, userId: number, fragment: string) {
  // Finds a version if the workspace is theirs or they saved any version in it; either keeps the
  // row, even without notes.
  const ownOrChanged = queries
    .selectFrom("versions")
    .innerJoin("workspaces", "workspaces.fragment", "versions.fragment")
    .select("version")
    .where("versions.fragment", "=", fragment)
    .where((row) => row.or([row("ownerId", "=", userId), row("savedBy", "=", userId)]));
  await queries
    .deleteFrom("personalDetails")
    .where("userId", "=", userId)
    .where("fragment", "=", fragment)
    .where("isFavorite", "=", 0)
    .where("tags", "=", "[]")
    .where((row) => row.or([row("title", "is", null), row("title", "=", "")]))
    .where((row) => row.not(row.exists(ownOrChanged)))
    .execute();
}
