/*
 * Exercises the library routes over HTTP on each database, from publishing to deletion. Anna owns
 * what is published, Ben is another signed-in person, and the moderator may delete what belongs to
 * others. Most setup goes through the publish and search helpers; vote counts and publication
 * times that would be tedious to reach by requests are written straight into the table. The
 * ranking and paging tests search for a word of their own, ranked or many, to keep other entries
 * out of their results.
 */
import { randomUUID } from "node:crypto";
import { buildQueryString } from "@sievelab/shared";
import { beforeAll, expect, test } from "vitest";
import { type Caller, content, describeOnEachDatabase } from "../test-support/test-server.ts";

interface Entry {
  permalinkFragment: string;
  title: string;
  dateCreated: string;
  upvotes: number;
  downvotes: number;
}

/**
 * Publishing refuses a pipeline without layers, so the pipelines below need at least this one.
 */
const layer = { type: "text", operation: "trim-lines", name: null, disabled: false, settings: {} };

describeOnEachDatabase((server) => {
  let anna: Caller;
  let ben: Caller;
  let moderator: Caller;
  beforeAll(async () => {
    [anna, ben] = [await server.signIn("anna"), await server.signIn("ben")];
    moderator = await server.signInModerator("mod");
  });

  // Publishes as Anna and gives the fragment. What is in more replaces fields of the default
  // content; a repeated saveCode leads back to the same workspace.
  async function publish(title: string, more: object = {}, saveCode?: string): Promise<string> {
    const workspaceData = { ...content, ...more };
    const libraryData = { title, description: "Finds *things*", author: null };
    const publication = { workspaceData, libraryData, saveCode };
    const answer = await anna.read("POST", "/api/library", publication);
    return answer.permalinkFragment;
  }

  // Gives titles in the order of the answer, from the first page alone, so never more than 20.
  async function search(query: string): Promise<string[]> {
    const { data } = await server.nobody.read("GET", `/api/library?${query}`);
    return data.map((entry: { title: string }) => entry.title);
  }

  test("an entry is found, edited by its owner, and follows its newest version", async () => {
    const fragment = await publish("ISO dates", { regex: "\\d{4}-\\d\\d" });
    // Decoded, the search is DATES things \d{4}. Its three words are found in the title, the
    // description and the regex, whatever their case.
    expect(await search("search=DATES+things+%5Cd%7B4%7D")).toEqual(["ISO dates"]);
    expect((await anna.read("GET", "/api/user/history/library/1")).data).toMatchObject([
      { permalinkFragment: fragment, libraryTitle: "ISO dates", isLibraryEntry: true },
    ]);

    const texts = { title: "Dates", description: "New", author: "Anna" };
    const edit = (caller: Caller) => caller.ask("PATCH", `/api/library/${fragment}`, texts);
    expect((await edit(ben)).status).toBe(403);
    expect((await edit(anna)).status).toBe(200);
    // One text alone leaves the others as they are.
    texts.author = "Anna A.";
    await anna.ask("PATCH", `/api/library/${fragment}`, { author: texts.author });
    await anna.save({ permalinkFragment: fragment, regex: "[0-9-]+", flavor: "python" });
    const entry = await ben.read("GET", `/api/library/details/${fragment}`);
    expect(entry).toMatchObject({ ...texts, version: 2, regex: "[0-9-]+", flavor: "python" });
    // Brackets count as plain characters: the description has New, but no text has [new]. The next
    // search finds [0-9, which shows that saving version 2 refreshed the search text.
    expect(await search("search=%5Bnew%5D")).toEqual([]);
    expect(await search("search=%5B0-9")).toEqual(["Dates"]);
    await moderator.ask("DELETE", `/api/library/${fragment}`);
    expect(await search("search=dates")).toEqual([]);
    // Deleting the entry takes the workspace with it, even for its owner.
    expect((await anna.ask("GET", `/api/workspace/${fragment}/1`)).status).toBe(404);
  });

  test("who got no answer and publishes again has one entry, with the latest texts", async () => {
    const saveCode = randomUUID();
    const fragment = await publish("Twicce", {}, saveCode);
    expect(await publish("Twice", { regex: "b+" }, saveCode)).toBe(fragment);
    // The search would match Twicce as well, so a single result means the second attempt replaced
    // the title.
    expect(await search("search=twic")).toEqual(["Twice"]);
    const entry = await ben.read("GET", `/api/library/details/${fragment}`);
    expect(entry).toMatchObject({ version: 2, regex: "b+" });
  });

  test("a person has one vote", async () => {
    const fragment = await publish("Votes");
    const seen: number[][] = [];
    // Repeating 1 must leave the count at one, -1 must move the vote to the other side, and 0 must
    // leave no vote behind. Rows in seen hold upvotes, downvotes, Ben's vote and the score.
    for (const vote of [1, 1, -1, 0]) {
      await ben.ask("POST", `/api/library/${fragment}/vote`, { vote });
      const entry = await ben.read("GET", `/api/library/details/${fragment}`);
      seen.push([entry.upvotes, entry.downvotes, entry.userVote, entry.score]);
      // Only a change of the entry itself makes it an updated one.
      expect(entry.dateModified).toBe(entry.dateCreated);
    }
    expect(seen).toEqual([
      [1, 0, 1, 1],
      [1, 0, 1, 1],
      [0, 1, -1, 0],
      [0, 0, 0, 0],
    ]);
  });

  test("many votes weigh more than one, and no vote more than a bad one", async () => {
    // Listed from lowest to highest rank: 1/3, 1/2, 2/3 and 501/503.
    const votes = [
      ["disliked", 0, 1],
      ["unknown", 0, 0],
      ["liked once", 1, 0],
      ["popular", 500, 1],
    ] as const;
    for (const [title, upvotes, downvotes] of votes) {
      const fragment = await publish(title, { regex: "ranked" });
      await server.database
        .updateTable("libraryEntries")
        .set({ upvotes, downvotes })
        .where("fragment", "=", fragment)
        .execute();
    }
    const titles = votes.map(([title]) => title);
    expect(await search("search=ranked&orderBy=LOWEST_SCORE")).toEqual(titles);
    expect(await search("search=ranked")).toEqual(titles.toReversed());
  });

  test("the pages of every order joined have every entry once, in order", async () => {
    // With 20 entries to a page, 45 need three pages and two cursors.
    for (let index = 0; index < 45; index++) {
      const isPipeline = index % 9 === 8;
      const pipeline = { editorMode: "text-pipeline", initialInput: "", layers: [layer] };
      const flavor = index % 2 ? "java" : "rust";
      const title = index % 5 ? `Entry ${index}` : `Many ${index}`;
      const libraryData = { title, description: "many of them", author: null };
      const workspaceData = isPipeline ? pipeline : { ...content, flavor };
      const body = { workspaceData, libraryData };
      const { permalinkFragment } = await anna.read("POST", "/api/library", body);
      // Three neighbours share a publication time, so under MOST_RECENT only the fragment orders
      // them. The first page ends after 20 entries, inside such a group, where a cursor without
      // the fragment would lose or repeat some.
      await server.database
        .updateTable("libraryEntries")
        .set({ upvotes: index % 4, downvotes: index % 3, publishedAt: Math.floor(index / 3) })
        .where("fragment", "=", permalinkFragment)
        .execute();
    }
    const rank = ({ upvotes, downvotes }: Entry) => (upvotes + 1) / (upvotes + downvotes + 2);
    // Descending orders are negated, so one ascending comparison serves all six. Entries with
    // equal places may stand either way here.
    const orders: Record<string, (entry: Entry) => number> = {
      HIGHEST_SCORE: (entry) => -rank(entry),
      LOWEST_SCORE: rank,
      MOST_RECENT: (entry) => -Date.parse(entry.dateCreated),
      MOST_UPVOTES: (entry) => -entry.upvotes,
      MOST_DOWNVOTES: (entry) => -entry.downvotes,
      RELEVANCE: (entry) => (entry.title.startsWith("Many") ? 0 : 1),
    };
    for (const [orderBy, getPlace] of Object.entries(orders)) {
      const seen: Entry[] = [];
      let cursor: string | undefined;
      do {
        const query = buildQueryString({ search: "many", orderBy, cursor });
        const page = await server.nobody.read("GET", `/api/library?${query}`);
        expect(page.hasMore).toBe(page.nextCursor !== null);
        seen.push(...page.data);
        cursor = page.nextCursor;
      } while (cursor);
      expect(new Set(seen.map((entry) => entry.permalinkFragment)).size).toBe(45);
      const places = seen.map(getPlace);
      expect(places).toEqual(places.toSorted((a, b) => a - b));
    }
    // Indexes 8, 17, 26, 35 and 44 are the pipelines.
    expect(await search("search=many&workspaceType=text-pipeline")).toHaveLength(5);
    // Of the 22 odd indexes, 17 and 35 are pipelines without a flavor, which leaves 20 for java
    // and none for go.
    expect(await search("search=many&filterFlavors=java&filterFlavors=go")).toHaveLength(20);
  });
});
