/*
 * Runs addFirstEntries twice around a set of changes made over HTTP, on each database. The first
 * run fills the library, a direct update then makes the patterns look old, and the second run must
 * renew just the entries nobody touched. A vote does not count as a change.
 */
import { expect, test } from "vitest";
import { describeOnEachDatabase } from "../../test-support/test-server.ts";
import { addFirstEntries } from "./add-first-entries.ts";
import { firstEntries } from "./first-entries.ts";

describeOnEachDatabase((server) => {
  test("entries of an earlier version are renewed, unless somebody has changed or deleted them", async () => {
    const { database } = server;
    await addFirstEntries(database);
    const earlier = JSON.stringify({ regex: "earlier", flags: "", delimiter: "/", flavor: "pcre" });
    // There is no where clause, so every version gets the old pattern, while titles and
    // descriptions stay current.
    await database.updateTable("versions").set({ pattern: earlier }).execute();
    const moderator = await server.signInModerator("mod");
    const list = async () => (await moderator.read("GET", "/api/library")).data;
    const before = await list();
    const [voted, described, saved, deleted] = before.map(
      (entry: { permalinkFragment: string }) => entry.permalinkFragment,
    );

    await moderator.ask("POST", `/api/library/${voted}/vote`, { vote: 1 });
    const texts = { title: before[1].title, description: "Mine", author: null };
    await moderator.ask("PATCH", `/api/library/${described}`, texts);
    await moderator.save({ permalinkFragment: saved, regex: "mine" });
    await moderator.ask("DELETE", `/api/library/${deleted}`);
    await addFirstEntries(database);

    const entries = new Map(
      (await list()).map((entry: { permalinkFragment: string }) => [
        entry.permalinkFragment,
        entry,
      ]),
    );
    // Pairs firstEntries[0] with the entry listed first. Without votes the default order falls
    // back to the latest publication time.
    const { workspace, title, description } = firstEntries[0]!;
    const regex = "regex" in workspace && workspace.regex;
    const { dateCreated, dateModified } = before[0];
    expect(entries.get(voted)).toMatchObject({ title, description, regex, upvotes: 1 });
    expect(entries.get(voted)).toMatchObject({ dateCreated, dateModified });
    expect(entries.get(described)).toMatchObject({ ...texts, regex: "earlier" });
    expect(entries.get(saved)).toMatchObject({ regex: "mine", version: 2 });
    expect(entries.has(deleted)).toBe(false);
    // Version 1 itself now holds the new regex, so renewal rewrites it in place.
    expect(await moderator.read("GET", `/api/workspace/${voted}/1`)).toMatchObject({ regex });
  });
});
