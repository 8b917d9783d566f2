/*
 * Tests the account routes through HTTP calls of two signed-in people, once for each database that
 * the helper provides. Anna mostly acts and Ben is the other person, who shows what must stay
 * separate between accounts. The tests save workspaces, change notes, tags, rights or settings,
 * and then read the lists again to see what came of it.
 */
import { beforeEach, expect, test } from "vitest";
import { type Caller, content, describeOnEachDatabase } from "../test-support/test-server.ts";

describeOnEachDatabase((server) => {
  let anna: Caller;
  let ben: Caller;
  let count = 0;
  beforeEach(async () => {
    // New names for each test, anna1 and then anna2, give it accounts with empty lists even when
    // the server still holds what earlier tests saved.
    count++;
    [anna, ben] = [await server.signIn(`anna${count}`), await server.signIn(`ben${count}`)];
  });

  // Reduces a page to its fragments in their order, which is all that most tests here compare.
  const list = async (caller: Caller, path: string) => {
    const { data, pages } = await caller.read("GET", `/api/user/history/${path}`);
    const fragments = data.map((item: { permalinkFragment: string }) => item.permalinkFragment);
    return { fragments, pages };
  };

  test("lists show what was saved, the latest first, in pages", async () => {
    const fragments: string[] = [];
    // One more than a page holds, so the oldest stands alone on the second. `unshift` builds the
    // expected order, latest first.
    for (let index = 0; index < 21; index++) {
      fragments.unshift((await anna.save()).permalinkFragment);
    }
    expect(await list(anna, "mine/1")).toEqual({ fragments: fragments.slice(0, 20), pages: 2 });
    expect(await list(anna, "mine/2")).toEqual({ fragments: fragments.slice(20), pages: 2 });
    // A page past the end is empty rather than an error, and still tells the number of pages.
    expect(await list(anna, "mine/3")).toEqual({ fragments: [], pages: 2 });
    expect(await list(ben, "all/1")).toEqual({ fragments: [], pages: 0 });
  });

  test("tags filter the lists, all of them and by their capitals", async () => {
    const saved = [await anna.save(), await anna.save()].map((item) => item.permalinkFragment);
    const tag = (index: number, tags: string[]) =>
      anna.ask("PUT", `/api/user/history/${saved[index]}/tags`, { tags });
    // The duplicate and the outer spaces are there to be removed; the quotes and the Cyrillic
    // letters must survive storing and filtering.
    await tag(0, ["Date", "log_file", "Date", 'Müller "GmbH"', " счета "]);
    await tag(1, ["date"]);
    // Tags of both workspaces in the order of their character codes: capitals before small
    // letters, Cyrillic last.
    expect(await anna.read("GET", "/api/user/tags")).toEqual({
      tags: ["Date", 'Müller "GmbH"', "date", "log_file", "счета"],
    });
    expect((await list(anna, "all/1?filterTags=Date")).fragments).toEqual([saved[0]]);
    // Several tags must all be on the same workspace. Here each has only one of the two, so
    // nothing is left.
    expect((await list(anna, "all/1?filterTags=Date&filterTags=date")).fragments).toEqual([]);
    const query = new URLSearchParams({ filterTags: 'Müller "GmbH"' });
    expect((await list(anna, `all/1?${query}`)).fragments).toEqual([saved[0]]);
    // Part of a tag does not find it, not even a part between quotes.
    expect((await list(anna, "all/1?filterTags=GmbH")).fragments).toEqual([]);
    expect((await tag(0, [" "])).status).toBe(400);
  });

  test("tags that two windows change at once are all there", async () => {
    const { permalinkFragment } = await anna.save();
    const change = (tags: string[], known?: string[]) =>
      anna.ask("PUT", `/api/user/history/${permalinkFragment}/tags`, { tags, known });
    await change(["old", "gone"]);
    await change(["old", "gone", "first"], ["old", "gone"]);
    // This window never saw "first", so leaving it out does not remove it, while "gone" was known
    // to it and is removed.
    await change(["old", "second"], ["old", "gone"]);
    const { data } = await anna.read("GET", "/api/user/history/mine/1");
    expect(data[0].tags).toEqual(["old", "first", "second"]);
  });

  test("a person's own notes on another's workspace stay theirs", async () => {
    const { permalinkFragment: fragment } = await ben.save();
    await anna.ask("PUT", `/api/user/favorite/${fragment}`, { isFavorite: true });
    await anna.ask("PUT", `/api/user/history/${fragment}/title`, { title: "Ben's" });
    expect((await list(anna, "favorites/1")).fragments).toEqual([fragment]);
    const seenBy = (caller: Caller) => caller.read("GET", `/api/workspace/${fragment}/1`);
    expect(await seenBy(anna)).toMatchObject({ title: "Ben's", isFavorite: true, isOwner: false });
    expect(await seenBy(ben)).toMatchObject({ title: null, isFavorite: false, isOwner: true });

    // What its owner made private is seen by nobody else, not even its pattern in a list.
    const setPrivate = (isPrivate: boolean) =>
      ben.ask("PUT", `/api/user/history/${fragment}/private`, { isPrivate });
    await setPrivate(true);
    expect((await list(anna, "favorites/1")).fragments).toEqual([]);
    await setPrivate(false);

    await anna.ask("PUT", `/api/user/favorite/${fragment}`, { isFavorite: false });
    // The title still connects Anna with the workspace. Only when that is emptied too, below, does
    // it leave her list.
    expect((await list(anna, "all/1")).fragments).toEqual([fragment]);
    await anna.ask("PUT", `/api/user/history/${fragment}/title`, { title: "" });
    expect((await list(anna, "all/1")).fragments).toEqual([]);
  });

  test("a list shows another version when the one it showed was deleted", async () => {
    const { permalinkFragment } = await anna.save();
    // Saving under an existing fragment adds version 2, and the code that comes back deletes just
    // that version.
    const { permalinkVersionDeleteCode: deleteCode } = await anna.save({ permalinkFragment });
    await anna.ask("DELETE", "/api/workspace/2", { deleteCode });
    const { data } = await anna.read("GET", "/api/user/history/mine/1");
    expect(data).toMatchObject([{ permalinkFragment, version: 1 }]);
  });

  test("settings come back with the server's time", async () => {
    expect(await anna.read("GET", "/api/user/settings")).toEqual({});
    const before = Date.now();
    await anna.ask("PUT", "/api/user/settings", { theme: "light", textSize: "small" });
    // From two computers at once.
    const changes = [{ theme: "dark" }, { wrapLines: true }];
    // The two changes touch different settings, so both must survive whichever is written first,
    // beside the text size from before.
    await Promise.all(changes.map((change) => anna.ask("PUT", "/api/user/settings", change)));
    const settings = await anna.read("GET", "/api/user/settings");
    expect(settings).toEqual({
      ...{ theme: "dark", textSize: "small", wrapLines: true },
      updatedAt: expect.any(Number),
    });
    expect(settings.updatedAt).toBeGreaterThanOrEqual(before);
  });

  test("with an account goes all that it had, and nothing of others", async () => {
    const libraryData = { title: "Title", description: "Text", author: null };
    const publish = async (caller: Caller) =>
      (await caller.read("POST", "/api/library", { workspaceData: content, libraryData }))
        .permalinkFragment;
    // Both people vote on Ben's entry, so that afterwards one vote must be gone and the other
    // still count.
    const [annas, bens] = [await publish(anna), await publish(ben)];
    await anna.ask("POST", `/api/library/${bens}/vote`, { vote: 1 });
    await ben.ask("POST", `/api/library/${bens}/vote`, { vote: -1 });

    const { permalinkFragment } = await ben.save();
    const shared = `/api/workspace/${permalinkFragment}`;
    // Anna's version 2 lies in Ben's workspace: it must go with her account while his version 1
    // stays.
    await anna.save({ permalinkFragment });

    expect((await anna.ask("DELETE", "/api/user")).status).toBe(200);
    expect((await ben.ask("GET", `${shared}/1`)).status).toBe(200);
    expect((await ben.ask("GET", `${shared}/2`)).status).toBe(404);
    // Her session no longer counts once the account is gone.
    expect((await anna.ask("GET", "/api/user/tags")).status).toBe(401);
    expect((await ben.ask("GET", `/api/workspace/${annas}/1`)).status).toBe(404);
    expect(await ben.read("GET", `/api/library/details/${bens}`)).toMatchObject({
      upvotes: 0,
      downvotes: 1,
      score: 0,
    });
  });
});
