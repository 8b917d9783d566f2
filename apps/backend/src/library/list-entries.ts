import {
  LIBRARY_ORDERS,
  type LibraryEntry,
  type LibraryOrder,
  type LibraryPage,
} from "@sievelab/schemas";
import { sql } from "kysely";
import * as v from "valibot";
import type { Database, User } from "../database/tables.ts";
import { plainTextSchema, readInput } from "../requests.ts";
import { toSearchText } from "./library-entry.ts";

const PAGE_SIZE = 20;

/** How many words of a search count: each is looked for in every entry. */
const MOST_WORDS = 20;

/**
 * The share of upvotes as if there had been one vote more on each side: a single vote weighs less than
 * many, and an entry without votes stands between the liked and the disliked. An index has it too.
 */
const rank = sql<number>`cast(upvotes + 1 as double precision) / (upvotes + downvotes + 2)`;

/**
 * The columns that each order looks at, and the fragment after them, which makes every place unique.
 * All of them go in one direction: a place in the list is found again by comparing one row of values.
 */
const ORDERS = {
  HIGHEST_SCORE: { columns: ["rank", "upvotes", "publishedAt"], isDescending: true },
  LOWEST_SCORE: { columns: ["rank", "upvotes", "publishedAt"], isDescending: false },
  MOST_RECENT: { columns: ["publishedAt"], isDescending: true },
  MOST_UPVOTES: { columns: ["upvotes", "publishedAt"], isDescending: true },
  MOST_DOWNVOTES: { columns: ["downvotes", "publishedAt"], isDescending: true },
  RELEVANCE: { columns: ["inTitle", "rank", "upvotes", "publishedAt"], isDescending: true },
} as const satisfies Record<LibraryOrder, object>;

export const librarySchema = v.object({
  cursor: v.optional(v.string()),
  search: v.optional(v.pipe(v.string(), v.maxLength(1000)), ""),
  orderBy: v.fallback(v.picklist(LIBRARY_ORDERS), "HIGHEST_SCORE"),
  filterFlavors: v.array(plainTextSchema),
  workspaceType: v.optional(v.string()),
});

/** The last entry of the page before: its values in the order's columns, and its fragment. */
const createCursorSchema = (columns: readonly string[]) =>
  v.pipe(
    v.string(),
    v.parseJson(),
    v.strictTuple([
      ...columns.map((column) =>
        v.pipe(v.number(), column === "rank" ? v.finite() : v.safeInteger()),
      ),
      plainTextSchema,
    ]),
  );

/** Gives one page of the library as somebody sees it, with their own votes and favourites. */
export async function listEntries(
  database: Database,
  user: User | null,
  query: v.InferOutput<typeof librarySchema>,
): Promise<LibraryPage> {
  const words = toSearchText(query.search).split(/\s+/).filter(Boolean).slice(0, MOST_WORDS);
  const { columns, isDescending } = ORDERS[query.orderBy];
  const inTitle = sql<number>`case when ${contains(words.join(" "), "\n")} then 1 else 0 end`;
  const computed = { inTitle, rank };
  const place = [
    ...columns.map((name) =>
      name === "inTitle" || name === "rank" ? computed[name] : sql.ref(`libraryEntries.${name}`),
    ),
    sql.ref("libraryEntries.fragment"),
  ];

  let found = selectEntries(database, user).select([inTitle.as("inTitle"), rank.as("rank")]);
  for (const word of words) found = found.where(contains(word));
  if (query.filterFlavors.length) {
    found = found.where("libraryEntries.flavor", "in", query.filterFlavors);
  }
  if (query.workspaceType === "regex") {
    found = found.where("libraryEntries.editorMode", "!=", "text-pipeline");
  } else if (query.workspaceType === "text-pipeline") {
    found = found.where("libraryEntries.editorMode", "=", "text-pipeline");
  }
  if (query.cursor !== undefined) {
    const last = readInput(createCursorSchema(columns), query.cursor);
    const isAfter = sql.raw(isDescending ? "<" : ">");
    found = found.where(sql<boolean>`(${sql.join(place)}) ${isAfter} (${sql.join(last)})`);
  }
  for (const column of place) found = found.orderBy(column, isDescending ? "desc" : "asc");

  // One more than shown tells whether there are more.
  const rows = await found.limit(PAGE_SIZE + 1).execute();
  const page = rows.slice(0, PAGE_SIZE);
  const last = rows.length > PAGE_SIZE ? page.at(-1) : undefined;
  const cursor = last && JSON.stringify([...columns.map((name) => last[name]), last.fragment]);
  return { data: page.map(toEntry), hasMore: last !== undefined, nextCursor: cursor ?? null };
}

/** Tells whether the texts of an entry hold a text, and `end` somewhere after it. */
function contains(text: string, end = "") {
  const escaped = text.replace(/[\\%_]/g, "\\$&");
  return sql<boolean>`search_text like ${`%${escaped}%${end && `${end}%`}`} escape '\\'`;
}

/** Gives one entry as somebody sees it. */
export async function findEntry(database: Database, user: User | null, fragment: string) {
  const found = await selectEntries(database, user)
    .where("libraryEntries.fragment", "=", fragment)
    .executeTakeFirst();
  return found && toEntry(found);
}

function selectEntries(database: Database, user: User | null) {
  // No user has this number.
  const userId = user?.id ?? 0;
  return database
    .selectFrom("libraryEntries")
    .innerJoin("versions", (join) =>
      join
        .onRef("versions.fragment", "=", "libraryEntries.fragment")
        .onRef("versions.version", "=", "libraryEntries.version"),
    )
    .leftJoin("votes", (join) =>
      join.onRef("votes.fragment", "=", "libraryEntries.fragment").on("votes.userId", "=", userId),
    )
    .leftJoin("personalDetails", (join) =>
      join
        .onRef("personalDetails.fragment", "=", "libraryEntries.fragment")
        .on("personalDetails.userId", "=", userId),
    )
    .selectAll("libraryEntries")
    .select(["versions.pattern", "votes.vote", "personalDetails.isFavorite"]);
}

type EntryRow = Awaited<ReturnType<ReturnType<typeof selectEntries>["execute"]>>[number];

function toEntry(row: EntryRow): LibraryEntry {
  const noPattern = { regex: null, flags: null, delimiter: null };
  return {
    permalinkFragment: row.fragment,
    version: row.version,
    title: row.title,
    description: row.description,
    author: row.author,
    flavor: row.flavor,
    ...(row.pattern ? JSON.parse(row.pattern) : noPattern),
    preferredEditorMode: row.editorMode,
    dateCreated: new Date(row.publishedAt).toISOString(),
    dateModified: new Date(row.changedAt).toISOString(),
    upvotes: row.upvotes,
    downvotes: row.downvotes,
    score: row.score,
    userVote: row.vote ?? 0,
    isStarred: row.isStarred === 1,
    isFavorite: row.isFavorite === 1,
  };
}
