import { isDeepStrictEqual } from "node:util";
import { markVersion, type WorkspaceContent, type WorkspaceVersion } from "@sievelab/schemas";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import type { Queries, User } from "../database/tables.ts";
import { updateLibraryEntry } from "../library/library-entry.ts";
import { createSecret, hashSecret } from "../secrets.ts";

/**
 * The same for each attempt of one save, as an answer can get lost after the work is done. All codes that
 * delete are made of it, but nobody who is shown one of them learns it, and with it the others.
 */
export const saveCodeSchema = v.optional(v.pipe(v.string(), v.uuid()));

/** Who sees and changes a workspace that is saved to an account. */
export type SaveMode = "public" | "locked" | "private";

/**
 * Makes a workspace without a version; only a transaction that adds one may do so. Whoever got no answer
 * sends the same code again, and gets what they have made already.
 */
export async function createWorkspace(
  queries: Queries,
  owner: User | null,
  saveMode: SaveMode,
  saveCode = createSecret(),
): Promise<string> {
  const ownerId = owner?.id ?? null;
  const workspace = {
    ownerId,
    isPrivate: saveMode === "private" ? 1 : 0,
    isLocked: saveMode === "locked" ? 1 : 0,
    lastVersion: 0,
    // Who has signed in or chosen "private" since the first attempt must not add to what that one made.
    deleteCode: hashSecret(JSON.stringify([saveCode, ownerId, saveMode])),
  } as const;
  for (;;) {
    const created = await queries
      .insertInto("workspaces")
      .values({ ...workspace, fragment: createFragment() })
      .onConflict((taken) => taken.doNothing())
      .returning("fragment")
      .executeTakeFirst();
    const made =
      created ??
      (await queries
        .selectFrom("workspaces")
        .select("fragment")
        .where("deleteCode", "=", workspace.deleteCode)
        .executeTakeFirst());
    // Else the fragment was another's.
    if (made) return made.fragment;
  }
}

const createFragment = () => createSecret().replace(/[-_]/g, "").slice(0, 6);

/** Makes all others who change the workspace wait until this transaction is through. */
export async function lockWorkspace(queries: Queries, fragment: string): Promise<void> {
  const locked = await queries
    .updateTable("workspaces")
    .set((row) => ({ lastVersion: row.ref("lastVersion") }))
    .where("fragment", "=", fragment)
    .returning("fragment")
    .executeTakeFirst();
  if (!locked) throw new HTTPException(404);
}

/** What tells one save from another. */
interface SaveAttempt {
  saveCode?: string;
  /** The newest version that the writer has seen; without it whatever has come since is no matter. */
  basedOn?: number;
}

/**
 * Adds the newest version to a locked workspace, and shows it in the lists. One save makes one version,
 * however often it comes: who got no answer may have taken something out of the text since, which must not
 * stay behind in an earlier version. One that the writer hasn't seen is answered with 409.
 */
export async function addVersion(
  queries: Queries,
  fragment: string,
  user: User | null,
  content: WorkspaceContent,
  { saveCode = createSecret(), basedOn }: SaveAttempt = {},
): Promise<{ version: number; deleteCode: string }> {
  const columns = toColumns(content);
  const deleteCode = hashSecret(JSON.stringify([saveCode, fragment]));
  const attempt = await queries
    .selectFrom("versions")
    .select(["version", "deleteCode", "editorMode", "pattern", "content"])
    .where("deleteCode", "=", deleteCode)
    .executeTakeFirst();
  if (attempt && isDeepStrictEqual({ ...attempt, ...columns }, attempt)) return attempt;
  if (basedOn !== undefined) {
    await requireSeen(queries, fragment, Math.max(basedOn, attempt?.version ?? 0));
  }
  const { lastVersion: version } = await queries
    .updateTable("workspaces")
    .set((row) => ({ lastVersion: row("lastVersion", "+", 1) }))
    .where("fragment", "=", fragment)
    .returning("lastVersion")
    .executeTakeFirstOrThrow();
  const saved = { version, ...columns, savedBy: user?.id ?? null, savedAt: Date.now() };
  await queries
    .insertInto("versions")
    .values({ ...saved, fragment, deleteCode })
    .onConflict((known) => known.column("deleteCode").doUpdateSet(saved))
    .execute();
  if (attempt) await replaceInLists(queries, fragment, attempt.version, version);
  await updateLibraryEntry(queries, fragment);
  if (user) await addToHistory(queries, user, fragment, version);
  return { version, deleteCode };
}

/** Refuses to bury a version that the writer hasn't seen. */
async function requireSeen(queries: Queries, fragment: string, seen: number): Promise<void> {
  const newest = (await listVersions(queries, fragment)).at(-1);
  if (!newest || newest.version <= seen) return;
  throw new HTTPException(409, { message: `Version ${newest.version} has come since` });
}

/** Has everybody's lists show another version in place of one that is gone. */
export async function replaceInLists(
  queries: Queries,
  fragment: string,
  gone: number,
  version: number,
): Promise<void> {
  await queries
    .updateTable("personalDetails")
    .set({ version })
    .where("fragment", "=", fragment)
    .where("version", "=", gone)
    .execute();
}

/** Puts a version at the head of a person's own list; what they wrote to the workspace stays. */
export async function addToHistory(
  queries: Queries,
  user: User,
  fragment: string,
  version: number,
): Promise<void> {
  const shown = { version, addedAt: Date.now() };
  await queries
    .insertInto("personalDetails")
    .values({ userId: user.id, fragment, ...shown })
    .onConflict((known) => known.columns(["userId", "fragment"]).doUpdateSet(shown))
    .execute();
}

/** Parts what lists show from what only the editor reads. */
export function toColumns(saved: WorkspaceContent) {
  if (saved.editorMode === "text-pipeline") {
    const { editorMode, ...textPipeline } = saved;
    return { editorMode, pattern: null, content: JSON.stringify(markVersion({ textPipeline })) };
  }
  const { editorMode, regex, flags, delimiter, flavor, ...content } = saved;
  const pattern = JSON.stringify({ regex, flags, delimiter, flavor });
  return { editorMode, pattern, content: JSON.stringify(markVersion(content)) };
}

/** Gives the versions of a workspace, the oldest first. */
export function listVersions(queries: Queries, fragment: string): Promise<WorkspaceVersion[]> {
  return queries
    .selectFrom("versions")
    .select(["version", "editorMode as preferredEditorMode"])
    .where("fragment", "=", fragment)
    .orderBy("version")
    .execute();
}
