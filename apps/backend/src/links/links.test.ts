/*
 * Asks the server for the addresses that people open in a browser, without signing in and on each
 * database of the helper. Page addresses must lead into the desktop program, others must answer
 * 404, and a delete link must change nothing until it is posted.
 */
import { expect, test } from "vitest";
import { describeOnEachDatabase } from "../test-support/test-server.ts";

describeOnEachDatabase((server) => {
  // The whole address becomes one parameter, so its own escapes are escaped again: `%3C` turns
  // into `%253C`, and decoding once gives the address back.
  test.each([
    ["/r/aB3dE9/2/substitution", "%2Fr%2FaB3dE9%2F2%2Fsubstitution"],
    ["/p/aB3dE9/latest", "%2Fp%2FaB3dE9%2Flatest"],
    ["/library/aB3dE9", "%2Flibrary%2FaB3dE9"],
    ["/quiz/5", "%2Fquiz%2F5"],
    ["/account/favorites", "%2Faccount%2Ffavorites"],
    ["/?regex=%3Cb%3E&flags=g", "%2F%3Fregex%3D%253Cb%253E%26flags%3Dg"],
  ])("%s leads into the desktop program", async (path, target) => {
    const page = await (await server.nobody.ask("GET", path)).text();
    expect(page).toContain(`href="sievelab://open?url=${target}"`);
  });

  test("other addresses lead nowhere", async () => {
    for (const path of ["/robots.txt", "/api/nothing", "/r/aB3dE9/x"]) {
      expect((await server.nobody.ask("GET", path)).status).toBe(404);
    }
  });

  test("a delete link asks first, and then works once", async () => {
    const { permalinkFragment, permalinkDeleteCode } = await server.nobody.save();
    const { permalinkVersionDeleteCode } = await server.nobody.save({ permalinkFragment });
    const isThere = async (version: number) =>
      (await server.nobody.ask("GET", `/api/workspace/${permalinkFragment}/${version}`)).ok;

    const versionLink = `/delete/2/${permalinkVersionDeleteCode}`;
    expect(await (await server.nobody.ask("GET", versionLink)).text()).toContain("version 2");
    expect(await isThere(2)).toBe(true);
    expect((await server.nobody.ask("POST", versionLink)).status).toBe(200);
    expect([await isThere(2), await isThere(1)]).toEqual([false, true]);

    const link = `/delete/${permalinkDeleteCode}`;
    // The second request starts when the first has been answered, because the elements are awaited
    // in turn. Hence 200 comes first, then 404.
    const answers = [await server.nobody.ask("POST", link), await server.nobody.ask("POST", link)];
    expect(answers.map((answer) => answer.status)).toEqual([200, 404]);
    expect(await isThere(1)).toBe(false);
  });
});
