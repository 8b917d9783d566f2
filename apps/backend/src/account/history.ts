/*
 * Builds the pages of an account's workspace lists. The schema turns the path and the query into a
 * scope, a page number and tags; `listHistory` narrows one base query by them, counts its rows and
 * then fetches a single page of it. The personal details of the user are the base, so a workspace
 * without such a row is on none of the lists.
 */
import type { AccountHistoryItem, AccountHistoryPage } from "@sievelab/schemas";
import { sql } from "kysely";
import * as v from "valibot";
import type { Database, User } from "../database/tables.ts";

const PAGE_SIZE = 20;

/** The lists of an account. */
const SCOPES = {
  all: sql<boolean>`true`,
  favorites: sql<boolean>`is_favorite = 1`,
  mine: sql<boolean>`owner_id = user_id and library_entries.fragment is null`,
  library: sql<boolean>`owner_id = user_id and library_entries.fragment is not null`,
};

/**
 * Taken from the keys, so a new scope is accepted in the path as soon as it has a condition.
 */
const scopes = Object.keys(SCOPES) as (keyof typeof SCOPES)[];

/**
 * Pages count from 1: "0" and "01" are refused, and nine digits at most keep the number exact.
 */
export const historySchema = v.object({
  scope: v.picklist(scopes),
  page: v.pipe(v.string(), v.regex(/^[1-9]\d{0,8}$/), v.transform(Number)),
  filterTags: v.array(v.string()),
});

/** Gives a page of the workspaces that a person has to do with, the latest first. */
export async function listHistory(
  database: Database,
  user: User,
  { scope, page, filterTags }: v.InferOutput<typeof historySchema>,
): Promise<AccountHistoryPage> {
  // The left join keeps workspaces that are not in the library; their null fragment is what tells
  // `mine` from `library`.
  let listed = database
    .selectFrom("personalDetails")
    .innerJoin("workspaces", "workspaces.fragment", "personalDetails.fragment")
    .leftJoin("libraryEntries", "libraryEntries.fragment", "personalDetails.fragment")
    .where("userId", "=", user.id)
    // Somebody else may have made theirs private since.
    .where((row) => row.or([row("isPrivate", "=", 0), row("ownerId", "=", user.id)]))
    .where(SCOPES[scope]);
  // Each tag adds a condition of its own, so a workspace must have them all.
  for (const tag of filterTags) {
    // Unlike `like`, this tells capitals apart in both engines. The comma tells a tag from its end.
    const tags = sql`(',' || substr(tags, 2))`;
    // For the tags ["a","b"] the text searched is `,"a","b"]`. Looking for b removes `,"b"` from
    // it, and the difference shows that the tag is there.
    const wanted = `,${JSON.stringify(tag)}`;
    listed = listed.where(sql<boolean>`replace(${tags}, ${wanted}, '') <> ${tags}`);
  }
  // Counted before the limit, so the number covers all pages.
  const { count } = await listed
    .select((row) => row.fn.countAll<number>().as("count"))
    .executeTakeFirstOrThrow();
  // The fragment decides between rows added at the same moment; without it they could change
  // places from one page to the next.
  const rows = await listed
    .innerJoin("versions", (join) =>
      join
        .onRef("versions.fragment", "=", "personalDetails.fragment")
        .onRef("versions.version", "=", "personalDetails.version"),
    )
    .selectAll("personalDetails")
    .select(["ownerId", "isPrivate", "isLocked", "workspaces.deleteCode"])
    .select(["versions.editorMode", "pattern", "savedBy"])
    .select(["versions.deleteCode as versionDeleteCode", "libraryEntries.title as libraryTitle"])
    .orderBy("addedAt", "desc")
    .orderBy("personalDetails.fragment", "desc")
    .limit(PAGE_SIZE)
    .offset((page - 1) * PAGE_SIZE)
    .execute();
  const data = rows.map((row): AccountHistoryItem => {
    // Decides about the delete codes below: that of the workspace is for its owner alone, that of
    // the version also for whoever saved it.
    const isOwner = row.ownerId === user.id;
    return {
      permalinkFragment: row.fragment,
      version: row.version,
      preferredEditorMode: row.editorMode,
      title: row.title,
      libraryTitle: row.libraryTitle,
      ...(row.pattern ? JSON.parse(row.pattern) : { regex: null, flavor: null }),
      isPrivate: row.isPrivate === 1,
      isLocked: row.isLocked === 1,
      isLibraryEntry: row.libraryTitle !== null,
      isFavorite: row.isFavorite === 1,
      isOwner,
      dateAdded: new Date(row.addedAt).toISOString(),
      tags: JSON.parse(row.tags),
      permalinkDeleteCode: isOwner ? row.deleteCode : null,
      permalinkVersionDeleteCode: isOwner || row.savedBy === user.id ? row.versionDeleteCode : null,
    };
  });
  // 21 rows make 2 pages, and none make 0.
  return { data, pages: Math.ceil(count / PAGE_SIZE) };
}
