/*
 * Loads a workspace with its library entry, if it has one, and works out the rights of the person
 * asking. An unknown fragment ends in 404, a private workspace of somebody else in 403.
 */
import { HTTPException } from "hono/http-exception";
import type { Queries, User } from "../database/tables.ts";

export type OpenedWorkspace = Awaited<ReturnType<typeof openWorkspace>>;

/** Finds a workspace for somebody who may see it, and tells what else they may do with it. */
export async function openWorkspace(queries: Queries, fragment: string, user: User | null) {
  // The left join keeps workspaces without a library entry; their library columns are null.
  const workspace = await queries
    .selectFrom("workspaces")
    .leftJoin("libraryEntries", "libraryEntries.fragment", "workspaces.fragment")
    .selectAll("workspaces")
    .select(["title as libraryTitle", "author as libraryAuthor"])
    .select("description as libraryDescription")
    .where("workspaces.fragment", "=", fragment)
    .executeTakeFirst();
  if (!workspace) throw new HTTPException(404);
  const isOwner = user !== null && workspace.ownerId === user.id;
  if (workspace.isPrivate && !isOwner) throw new HTTPException(403);
  const isLibraryEntry = workspace.libraryTitle !== null;
  // For a library entry `isLocked` has no say: even an unlocked one can be edited only by its
  // owner or a moderator.
  const isOpenToUser = isLibraryEntry ? user?.isModerator === 1 : workspace.isLocked === 0;
  return { ...workspace, isOwner, isLibraryEntry, isEditable: isOwner || isOpenToUser };
}
