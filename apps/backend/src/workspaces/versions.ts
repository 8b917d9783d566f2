import { markVersion, type WorkspaceContent, type WorkspaceVersion } from "@sievelab/schemas";
import { HTTPException } from "hono/http-exception";
import type { Queries, User, Workspace } from "../database/tables.ts";
import { updateLibraryEntry } from "../library/library-entry.ts";
import { createSecret } from "../secrets.ts";

/** Who sees and changes a workspace that is saved to an account. */
export type SaveMode = "public" | "locked" | "private";

/** Makes a workspace without a version; only a transaction that adds one may do so. */
export async function createWorkspace(
  queries: Queries,
  owner: User | null,
  saveMode: SaveMode,
): Promise<string> {
  const workspace = {
    ownerId: owner?.id ?? null,
    isPrivate: saveMode === "private" ? 1 : 0,
    isLocked: saveMode === "locked" ? 1 : 0,
    lastVersion: 0,
  } as const;
  for (;;) {
    const created = await queries
      .insertInto("workspaces")
      .values({ ...workspace, fragment: createFragment(), deleteCode: createSecret() })
      .onConflict((taken) => taken.column("fragment").doNothing())
      .returning("fragment")
      .executeTakeFirst();
    if (created) return created.fragment;
  }
}

const createFragment = () => createSecret().replace(/[-_]/g, "").slice(0, 6);

/**
 * Makes all others who change the workspace wait until this transaction is through, and counts the
 * versions that it is about to add.
 */
export async function lockWorkspace(
  queries: Queries,
  fragment: string,
  newVersions: 0 | 1,
): Promise<Workspace> {
  const workspace = await queries
    .updateTable("workspaces")
    .set((row) => ({ lastVersion: row("lastVersion", "+", newVersions) }))
    .where("fragment", "=", fragment)
    .returningAll()
    .executeTakeFirst();
  if (!workspace) throw new HTTPException(404);
  return workspace;
}

/**
 * Finds what an earlier attempt has saved, of a new workspace the first version: whoever got no answer
 * sends the same code again, and must not save twice.
 */
export async function findSaved(
  queries: Queries,
  fragment: string | null,
  saveCode: string | undefined,
) {
  if (saveCode === undefined) return undefined;
  return queries
    .selectFrom("versions")
    .select(["fragment", "version", "deleteCode"])
    .where("deleteCode", "=", saveCode)
    .where((row) => (fragment ? row("fragment", "=", fragment) : row("version", "=", 1)))
    .executeTakeFirst();
}

/** Writes the version that was just counted, and shows it in the lists; answers its delete code. */
export async function addVersion(
  queries: Queries,
  { fragment, lastVersion: version }: Workspace,
  user: User | null,
  content: WorkspaceContent,
  deleteCode = createSecret(),
): Promise<string> {
  const savedAt = Date.now();
  const saved = { fragment, version, ...toColumns(content), deleteCode, savedAt };
  await queries
    .insertInto("versions")
    .values({ ...saved, savedBy: user?.id ?? null })
    .execute();
  await updateLibraryEntry(queries, fragment);
  if (user) await addToHistory(queries, user, fragment, version);
  return deleteCode;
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
function toColumns(saved: WorkspaceContent) {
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
