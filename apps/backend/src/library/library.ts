/*
 * Registers the library's routes on the backend. Listing and details work without signing in and
 * only adapt to the user if there is one; the other routes call requireUser first. Input goes
 * through a schema, then the work is handed to the entry, list and vote modules. Publishing,
 * editing and voting run in a transaction, as each takes several statements that must hold
 * together.
 */
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import { inTransaction } from "../database/open-database.ts";
import type { Database } from "../database/tables.ts";
import {
  type Backend,
  FRAGMENT,
  plainTextSchema,
  readBody,
  readInput,
  requireUser,
} from "../requests.ts";
import { openWorkspace } from "../workspaces/open-workspace.ts";
import { readContent } from "../workspaces/read-content.ts";
import {
  addVersion,
  createWorkspace,
  lockWorkspace,
  saveCodeSchema,
} from "../workspaces/versions.ts";
import { createLibraryEntry, updateLibraryEntry } from "./library-entry.ts";
import { findEntry, librarySchema, listEntries } from "./list-entries.ts";
import { setVote } from "./votes.ts";

/**
 * The author may be null, the other two must not be empty. Editing uses a partial form, in which a
 * text left out keeps its value.
 */
const textsSchema = v.object({
  title: v.pipe(plainTextSchema, v.nonEmpty(), v.maxLength(150)),
  description: v.pipe(plainTextSchema, v.nonEmpty(), v.maxLength(5000)),
  author: v.nullable(v.pipe(plainTextSchema, v.maxLength(150))),
});

/**
 * The workspace data stays loose here because readContent examines it afterwards.
 */
const publicationSchema = v.object({
  workspaceData: v.looseObject({}),
  libraryData: textsSchema,
  saveCode: saveCodeSchema,
});

const voteSchema = v.object({ vote: v.picklist([1, -1, 0]) });
const starSchema = v.object({ isStarred: v.boolean() });

/** The community's published workspaces: everybody reads them, whoever is signed in takes part. */
export function addLibrary(backend: Backend, database: Database): void {
  backend.get("/api/library", async (context) => {
    // A flavor can be given several times, and query() keeps one value per name, so the full list
    // replaces it.
    const filterFlavors = context.req.queries("filterFlavors") ?? [];
    const query = readInput(librarySchema, { ...context.req.query(), filterFlavors });
    return context.json(await listEntries(database, context.get("user"), query));
  });

  backend.get(`/api/library/details/${FRAGMENT}`, async (context) => {
    const { fragment } = context.req.param();
    const entry = await findEntry(database, context.get("user"), fragment);
    if (!entry) throw new HTTPException(404);
    return context.json(entry);
  });

  backend.post("/api/library", async (context) => {
    const user = requireUser(context);
    const { workspaceData, libraryData, saveCode } = await readBody(publicationSchema, context);
    const content = readContent(workspaceData);
    // Zero layers or an empty regex end here, before a workspace is created.
    if (!("layers" in content ? content.layers.length : content.regex)) {
      throw new HTTPException(400, { message: "There is nothing to publish" });
    }
    // The order matters: createLibraryEntry reads the newest version and throws if there is none,
    // so addVersion comes first. A failure undoes the workspace too.
    const permalinkFragment = await inTransaction(database, async (queries) => {
      const fragment = await createWorkspace(queries, user, "public", saveCode);
      await lockWorkspace(queries, fragment);
      await addVersion(queries, fragment, user, content, { saveCode });
      await createLibraryEntry(queries, fragment, libraryData);
      return fragment;
    });
    return context.json({ permalinkFragment });
  });

  backend.patch(`/api/library/${FRAGMENT}`, async (context) => {
    const user = requireUser(context);
    const texts = await readBody(v.partial(textsSchema), context);
    const { fragment } = context.req.param();
    await inTransaction(database, async (queries) => {
      // Locks before reading, so that permissions and the newest version are looked at under the
      // lock.
      await lockWorkspace(queries, fragment);
      const { isLibraryEntry, isEditable } = await openWorkspace(queries, fragment, user);
      // An unpublished workspace gives 404 even to its owner; 403 is for entries somebody else may
      // edit.
      if (!isLibraryEntry) throw new HTTPException(404);
      if (!isEditable) throw new HTTPException(403);
      await updateLibraryEntry(queries, fragment, texts);
    });
    return context.json(null);
  });

  backend.delete(`/api/library/${FRAGMENT}`, async (context) => {
    const user = requireUser(context);
    const { fragment } = context.req.param();
    const { isLibraryEntry, isEditable } = await openWorkspace(database, fragment, user);
    if (!isLibraryEntry) throw new HTTPException(404);
    if (!isEditable) throw new HTTPException(403);
    await database.deleteFrom("workspaces").where("fragment", "=", fragment).execute();
    return context.json(null);
  });

  backend.post(`/api/library/${FRAGMENT}/vote`, async (context) => {
    const user = requireUser(context);
    const { vote } = await readBody(voteSchema, context);
    const { fragment } = context.req.param();
    // Changing 1 to -1 lowers one count, replaces the vote and raises the other count; stopping
    // halfway would leave counts and votes apart.
    await inTransaction(database, (queries) => setVote(queries, user.id, fragment, vote));
    return context.json(null);
  });

  backend.post(`/api/library/${FRAGMENT}/star`, async (context) => {
    if (!requireUser(context).isModerator) throw new HTTPException(403);
    const { isStarred } = await readBody(starSchema, context);
    const { fragment } = context.req.param();
    // Leaves changedAt alone, so a star does not make an entry look modified. No returned row
    // means no such entry.
    const entry = await database
      .updateTable("libraryEntries")
      .set({ isStarred: isStarred ? 1 : 0 })
      .where("fragment", "=", fragment)
      .returning("fragment")
      .executeTakeFirst();
    if (!entry) throw new HTTPException(404);
    return context.json(null);
  });
}
