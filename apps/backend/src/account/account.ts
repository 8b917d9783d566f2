/*
 * Adds the routes under `/api/user`: lists, tags, personal notes, an owner's rights, settings and
 * the deletion of an account. Each handler first requires a signed-in user, and those that take
 * input check it against a schema before they touch the database. Routes of the same shape are
 * built from tables that map a path to its schema, whose keys are also the names of the columns
 * written. Changes that read before they write, or write more than once, run in one transaction.
 */
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import { inTransaction } from "../database/open-database.ts";
import type { Database } from "../database/tables.ts";
import { withdrawVotes } from "../library/votes.ts";
import {
  type Backend,
  FRAGMENT,
  plainTextSchema,
  readBody,
  readInput,
  requireUser,
} from "../requests.ts";
import { deleteVersion } from "../workspaces/delete-workspace.ts";
import { openWorkspace } from "../workspaces/open-workspace.ts";
import { lockWorkspace } from "../workspaces/versions.ts";
import { historySchema, listHistory } from "./history.ts";
import { readTags, setPersonalDetails } from "./personal-details.ts";

/** Of one workspace. */
const MOST_TAGS = 100;

/**
 * Trimming comes before the check, so a tag of spaces is empty and refused. The `u` flag counts
 * code points, and control characters are not allowed.
 */
const tagSchema = v.pipe(v.string(), v.trim(), v.regex(/^\P{Cc}{1,125}$/u));
/**
 * The database holds these flags as 0 and 1, so a parsed body can be written as it is.
 */
const bitSchema = v.pipe(
  v.boolean(),
  v.transform((value) => (value ? 1 : 0)),
);

/** What a person notes for themselves about a workspace, by the routes that write it. */
const NOTES = {
  [`/api/user/favorite/${FRAGMENT}`]: v.object({ isFavorite: bitSchema }),
  [`/api/user/history/${FRAGMENT}/title`]: v.object({
    title: v.pipe(plainTextSchema, v.maxLength(150)),
  }),
};

/**
 * Counts the tags as sent, before duplicates are dropped.
 */
const tagsSchema = v.pipe(v.array(tagSchema), v.maxLength(MOST_TAGS));
const tagChangeSchema = v.object({
  tags: tagsSchema,
  /** Those that the sender began with: what else has changed since is somebody's other window, and stays. */
  known: v.optional(tagsSchema),
});

/** What an owner allows others, by the routes that write it. */
const RIGHTS = {
  [`/api/user/history/${FRAGMENT}/private`]: v.object({ isPrivate: bitSchema }),
  [`/api/user/history/${FRAGMENT}/lock`]: v.object({ isLocked: bitSchema }),
};

/**
 * Only flat values: a list, a null or a nested object is refused.
 */
const settingsSchema = v.record(v.string(), v.union([v.string(), v.number(), v.boolean()]));

/** Everything that belongs to whoever is signed in. */
export function addAccount(backend: Backend, database: Database): void {
  backend.get("/api/user/history/:scope/:page", async (context) => {
    const user = requireUser(context);
    // `queries` gives every value of a repeated parameter, and undefined when there is none.
    const filterTags = context.req.queries("filterTags") ?? [];
    const query = readInput(historySchema, { ...context.req.param(), filterTags });
    return context.json(await listHistory(database, user, query));
  });

  backend.get("/api/user/tags", async (context) => {
    const rows = await database
      .selectFrom("personalDetails")
      .select("tags")
      .where("userId", "=", requireUser(context).id)
      .where("tags", "!=", "[]")
      .execute();
    // The same tag on several workspaces is listed once.
    const tags = new Set<string>(rows.flatMap((row) => JSON.parse(row.tags)));
    return context.json({ tags: [...tags].sort() });
  });

  for (const [path, schema] of Object.entries(NOTES)) {
    backend.put(path, async (context) => {
      const user = requireUser(context);
      const notes = await readBody(schema, context);
      const fragment = context.req.param("fragment") ?? "";
      await inTransaction(database, (queries) =>
        setPersonalDetails(queries, user, fragment, notes),
      );
      return context.json(null);
    });
  }

  backend.put(`/api/user/history/${FRAGMENT}/tags`, async (context) => {
    const user = requireUser(context);
    const { tags, known } = await readBody(tagChangeSchema, context);
    const { fragment } = context.req.param();
    await inTransaction(database, async (queries) => {
      // The lock comes before the read. Otherwise two windows could read the same tags, and the
      // later write would undo the earlier one.
      await lockWorkspace(queries, fragment);
      // Without `known` the sent tags replace the present ones altogether.
      const present = known ? await readTags(queries, user, fragment) : tags;
      // With present [old, gone, first], known [old, gone] and sent [old, second], this keeps old
      // and first, and the next line adds second. A sent tag that was known but is no longer
      // present was removed in another window and does not return.
      const kept = present.filter((tag) => tags.includes(tag) || !known?.includes(tag));
      const added = tags.filter((tag) => !known?.includes(tag));
      const all = JSON.stringify([...new Set([...kept, ...added])]);
      await setPersonalDetails(queries, user, fragment, { tags: all });
    });
    return context.json(null);
  });

  for (const [path, schema] of Object.entries(RIGHTS)) {
    backend.put(path, async (context) => {
      const user = requireUser(context);
      const rights = await readBody(schema, context);
      const fragment = context.req.param("fragment") ?? "";
      const { isOwner, isLibraryEntry } = await openWorkspace(database, fragment, user);
      // Even the owner cannot change these rights while the workspace is a library entry.
      if (!isOwner || isLibraryEntry) throw new HTTPException(403);
      await database
        .updateTable("workspaces")
        .set(rights)
        .where("fragment", "=", fragment)
        .execute();
      return context.json(null);
    });
  }

  backend.get("/api/user/settings", (context) => {
    const { settings, settingsAt } = requireUser(context);
    // The time is spread last, so a stored setting named `updatedAt` cannot replace it.
    return context.json(settings ? { ...JSON.parse(settings), updatedAt: settingsAt } : {});
  });
  backend.put("/api/user/settings", async (context) => {
    const { id } = requireUser(context);
    const changes = await readBody(settingsSchema, context);
    // All that was not changed stays: another computer may have sent it, even at the same moment.
    await inTransaction(database, async (queries) => {
      // Writing the time first locks the user's row. A second change then waits here and gets back
      // the settings that the first one wrote, instead of merging into old ones.
      const { settings: present } = await queries
        .updateTable("users")
        .set({ settingsAt: Date.now() })
        .where("id", "=", id)
        .returning("settings")
        .executeTakeFirstOrThrow();
      // Merges only at the top level, where the new values win; null, before the first change,
      // counts as empty.
      const settings = JSON.stringify({ ...JSON.parse(present ?? "{}"), ...changes });
      await queries.updateTable("users").set({ settings }).where("id", "=", id).execute();
    });
    return context.json(null);
  });

  backend.delete("/api/user", async (context) => {
    const { id } = requireUser(context);
    // One transaction, so a failure at any step leaves the account whole. The user's own row goes
    // last, after the steps that look things up by its id.
    await inTransaction(database, async (queries) => {
      await withdrawVotes(queries, id);
      await queries.deleteFrom("workspaces").where("ownerId", "=", id).execute();
      // What is left of their texts stands in the workspaces of others.
      const versions = await queries
        .selectFrom("versions")
        .select(["fragment", "version"])
        .where("savedBy", "=", id)
        .orderBy("fragment")
        .execute();
      for (const { fragment, version } of versions) await deleteVersion(queries, fragment, version);
      await queries.deleteFrom("users").where("id", "=", id).execute();
    });
    return context.json(null);
  });
}
