import { HTTPException } from "hono/http-exception";
import type { Queries } from "../database/tables.ts";

const COUNTS = [
  { vote: 1, count: "upvotes" },
  { vote: -1, count: "downvotes" },
] as const;

/** Gives an entry a person's vote in place of the one they gave before; 0 only takes that back. */
export async function setVote(
  queries: Queries,
  userId: number,
  fragment: string,
  vote: 1 | -1 | 0,
): Promise<void> {
  // Other votes for the entry wait from here on.
  const entry = await queries
    .updateTable("libraryEntries")
    .set((row) => ({ upvotes: row.ref("upvotes") }))
    .where("fragment", "=", fragment)
    .returning("fragment")
    .executeTakeFirst();
  if (!entry) throw new HTTPException(404);
  await withdrawVotes(queries, userId, fragment);
  if (vote === 0) return;
  await queries.insertInto("votes").values({ fragment, userId, vote }).execute();
  const count = vote === 1 ? "upvotes" : "downvotes";
  await queries
    .updateTable("libraryEntries")
    .set((row) => ({ [count]: row(count, "+", 1) }))
    .where("fragment", "=", fragment)
    .execute();
}

/** Takes back a person's vote for one entry, or all that they ever gave. */
export async function withdrawVotes(
  queries: Queries,
  userId: number,
  fragment: string | null = null,
): Promise<void> {
  const given = queries
    .selectFrom("votes")
    .select("fragment")
    .where("userId", "=", userId)
    .$if(fragment !== null, (votes) => votes.where("fragment", "=", fragment));
  for (const { vote, count } of COUNTS) {
    await queries
      .updateTable("libraryEntries")
      .set((row) => ({ [count]: row(count, "-", 1) }))
      .where("fragment", "in", given.where("vote", "=", vote))
      .execute();
  }
  await queries
    .deleteFrom("votes")
    .where("userId", "=", userId)
    .where("fragment", "in", given)
    .execute();
}
