/*
 * Registers the routes that save, list, open, delete and claim workspaces. Requests are checked
 * against schemas first; then openWorkspace decides what the caller may do with a fragment, and
 * the functions for versions, deletion and claims do the work. What writes runs inside a
 * transaction, so an exception thrown on the way undoes the steps before it. Reading goes to the
 * database directly and joins the saved version with the user's own details.
 */
import type { ClaimResult, SaveWorkspaceResult } from "@sievelab/schemas";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import { inTransaction } from "../database/open-database.ts";
import type { Database } from "../database/tables.ts";
import {
  type Backend,
  FRAGMENT,
  fragmentSchema,
  readBody,
  readInput,
  requireUser,
  VERSION,
  versionSchema,
} from "../requests.ts";
import { secretSchema } from "../secrets.ts";
import { claimWorkspace, workspaceClaimSchema } from "./claim-workspace.ts";
import { deleteByCode } from "./delete-workspace.ts";
import { openWorkspace } from "./open-workspace.ts";
import { readContent } from "./read-content.ts";
import {
  addVersion,
  createWorkspace,
  listVersions,
  lockWorkspace,
  saveCodeSchema,
} from "./versions.ts";

/**
 * A loose object keeps the keys it doesn't know. They end up in rest, where readContent gets to
 * see them; a plain object schema would drop them silently.
 */
const saveSchema = v.looseObject({
  /** Null for a new workspace. */
  permalinkFragment: v.nullable(fragmentSchema),
  /** Only for new workspaces. */
  saveMode: v.optional(v.picklist(["public", "locked", "private"]), "public"),
  saveCode: saveCodeSchema,
});

/**
 * What the writer of a new version takes for granted. It stands in the address: a server that doesn't
 * know it yet passes over it there, but would refuse the body.
 */
const assumptionsSchema = v.object({
  basedOn: v.optional(v.pipe(v.string(), v.transform(Number), versionSchema)),
  isPrivate: v.optional(v.literal("true")),
});

const deletionSchema = v.object({ deleteCode: secretSchema });
/**
 * An empty list is refused, and so is one of more than 100 claims, which all share one
 * transaction.
 */
const claimsSchema = v.pipe(v.array(workspaceClaimSchema), v.minLength(1), v.maxLength(100));

/** Saving, opening and deleting workspaces, with an account or without. */
export function addWorkspaces(backend: Backend, database: Database): void {
  // Creates a workspace or adds a version to one, depending on whether the body names a fragment.
  // Both ways then go through the same lock, checks and addVersion.
  backend.post("/api/workspace", async (context) => {
    const user = context.get("user");
    const { permalinkFragment, saveMode, saveCode, ...rest } = await readBody(saveSchema, context);
    // The content is read before the transaction begins, so content that is refused here touches
    // no table.
    const content = readContent(rest);
    const { basedOn, isPrivate } = readInput(assumptionsSchema, context.req.query());
    // Without an owner a private workspace could be opened by nobody, or would have to be public.
    if (!user && saveMode !== "public") throw new HTTPException(401);
    const answer = await inTransaction(database, async (queries): Promise<SaveWorkspaceResult> => {
      // A new workspace is created inside the transaction too: if a later step throws, no
      // workspace without versions stays behind. The save code goes along so that a repeated
      // attempt finds the workspace of the first.
      const fragment =
        permalinkFragment ?? (await createWorkspace(queries, user, saveMode, saveCode));
      // The lock has to come before the workspace is read. Otherwise another save could slip in
      // between the checks and addVersion, and both could arrive at the same next number.
      await lockWorkspace(queries, fragment);
      const workspace = await openWorkspace(queries, fragment, user);
      // Being allowed to open a workspace is not enough to write to it.
      if (!workspace.isEditable) throw new HTTPException(403);
      // isPrivate is either the text "true" or absent, and a writer who leaves it out is not
      // checked. It is compared under the lock, so the answer still holds when the version is
      // added.
      if (isPrivate && !workspace.isPrivate) {
        throw new HTTPException(409, { message: "The workspace is public by now" });
      }
      const saved = await addVersion(queries, fragment, user, content, { saveCode, basedOn });
      // The code that deletes everything goes to whoever creates or owns the workspace; others who
      // add a version get null. The code of the new version goes to its writer in any case.
      return {
        permalinkFragment: fragment,
        version: saved.version,
        permalinkDeleteCode: !permalinkFragment || workspace.isOwner ? workspace.deleteCode : null,
        permalinkVersionDeleteCode: saved.deleteCode,
        savedToAccount: user !== null,
        isLibraryEntry: workspace.isLibraryEntry,
      };
    });
    return context.json(answer);
  });

  backend.get(`/api/workspace/${FRAGMENT}`, async (context) => {
    const { fragment } = context.req.param();
    // The result is not used: the call stands here so that it can throw before anything is listed.
    await openWorkspace(database, fragment, context.get("user"));
    const versions = await listVersions(database, fragment);
    return context.json({ permalinkFragment: fragment, versions });
  });

  backend.get(`/api/workspace/${FRAGMENT}/${VERSION}`, async (context) => {
    const user = context.get("user");
    const { fragment, version } = context.req.param();
    const workspace = await openWorkspace(database, fragment, user);
    const saved = await database
      .selectFrom("versions")
      .selectAll()
      .where("fragment", "=", fragment)
      .where("version", "=", Number(version))
      .executeTakeFirst();
    // The workspace may exist without this version, since single versions can be deleted or
    // replaced by a repeated save.
    if (!saved) throw new HTTPException(404);
    // This is null without a user and undefined without a stored row; the defaults below cover
    // both.
    const personal = user && (await readPersonalDetails(database, user.id, fragment));
    const { isOwner, isEditable, isLibraryEntry } = workspace;
    const { libraryTitle, libraryAuthor, libraryDescription } = workspace;
    // Whoever saved a version may delete it, even in a workspace of somebody else. Without a user
    // this is false, so an anonymous reader gets no code this way.
    const savedByUser = user !== null && saved.savedBy === user.id;
    // The order counts: the fields below the stored pattern and content win over keys of the same
    // name in them. Flags are stored as numbers, and comparing them with 1 gives booleans, also
    // false where there are no personal details.
    return context.json({
      permalinkFragment: fragment,
      version: saved.version,
      preferredEditorMode: saved.editorMode,
      ...(saved.pattern && JSON.parse(saved.pattern)),
      ...JSON.parse(saved.content),
      isLibraryEntry,
      libraryTitle,
      libraryAuthor,
      libraryDescription,
      isOwner,
      isEditable,
      isPrivate: workspace.isPrivate === 1,
      isLocked: workspace.isLocked === 1,
      isFavorite: personal?.isFavorite === 1,
      title: personal?.title ?? null,
      tags: JSON.parse(personal?.tags ?? "[]"),
      permalinkDeleteCode: isOwner ? workspace.deleteCode : null,
      permalinkVersionDeleteCode: isOwner || savedByUser ? saved.deleteCode : null,
    });
  });

  // The code alone names the workspace; without a version all of them go.
  backend.on("DELETE", ["/api/workspace/", `/api/workspace/${VERSION}`], async (context) => {
    const { deleteCode } = await readBody(deletionSchema, context);
    // Undefined at the address without a version, which becomes null below and stands for all
    // versions.
    const version = context.req.param("version");
    const deleted = await inTransaction(database, (queries) =>
      deleteByCode(queries, version ? Number(version) : null, deleteCode),
    );
    if (!deleted) throw new HTTPException(404);
    // The list holds what remains. It can also be empty after the deletion of a single version, if
    // that was the last one.
    if (!deleted.versions.length) context.header("x-deleted-workspace", deleted.fragment);
    return context.json(deleted.versions);
  });

  backend.post("/api/workspace/claim", async (context) => {
    const user = requireUser(context);
    const claims = await readBody(claimsSchema, context);
    // Claims are taken one after another in one transaction. If the third of five throws, the
    // first two are undone as well.
    await inTransaction(database, async (queries) => {
      for (const claim of claims) await claimWorkspace(queries, user, claim);
    });
    // The answer is put together from chosen fields, so that the delete codes in the claims are
    // not sent back. A claim for a whole workspace has no version, and JSON leaves the undefined
    // one out.
    const results = claims.map(
      ({ action, permalinkFragment, ...claim }): ClaimResult => ({
        action,
        permalinkFragment,
        version: "version" in claim ? claim.version : undefined,
      }),
    );
    return context.json(results);
  });
}

/**
 * The details belong to a user and a workspace, not to a version, so all versions show the same
 * title and tags. Gives undefined if the user has stored none.
 */
function readPersonalDetails(database: Database, userId: number, fragment: string) {
  return database
    .selectFrom("personalDetails")
    .selectAll()
    .where("userId", "=", userId)
    .where("fragment", "=", fragment)
    .executeTakeFirst();
}
