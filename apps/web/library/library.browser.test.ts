/*
 * Runs the library in a browser page whose API requests the test answers. One test pages through a
 * list with a failure in between; the other comes straight to an entry and then searches.
 * openLibrary has to set up the routes before it starts the page, or the first requests would go
 * past them. The recorded query strings show which lists were asked for, and in which order.
 */
import type { LibraryEntry, LibraryPage } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

const createEntry = (index: number): LibraryEntry => ({
  ...{ permalinkFragment: `entry${index}`, version: 1, title: `Entry ${index}`, author: null },
  ...{ description: "", flavor: "pcre2", regex: "a", flags: "", delimiter: "/" },
  ...{ preferredEditorMode: "match", dateCreated: "2026-01-01", dateModified: "2026-01-01" },
  ...{ upvotes: 10, downvotes: 4, score: 0.7142, userVote: 0, isStarred: false, isFavorite: false },
});

/** Opens the library at an address; the test answers each request for a list. */
async function openLibrary(
  address: string,
  answer: (query: URLSearchParams) => LibraryPage | number,
) {
  const page = await openModulePage({ reducedMotion: "reduce" });
  const asked: string[] = [];
  await page.route("**/api/library?**", (route) => {
    // Only the query string is recorded, so the expectations do not depend on the host that serves
    // the page.
    const { search, searchParams } = new URL(route.request().url());
    asked.push(search);
    const list = answer(searchParams);
    // A number is answered as a bare status, which lets a test play a failing server; a page is
    // sent as JSON.
    return typeof list === "number"
      ? route.fulfill({ status: list })
      : route.fulfill({ json: list });
  });
  await page.route("**/api/library/details/*", (route) => route.fulfill({ json: createEntry(1) }));
  // Imported within the browser, so the path is resolved by the server behind the page and not by
  // the test runner. The handle keeps the module there for the call that follows.
  const shell = await page.evaluateHandle(() => import("/apps/web/shell/start/page.fixture.ts"));
  await shell.evaluate(
    ({ startPage, newTab }, address) => startPage("workspace", newTab, address),
    address,
  );
  return { page, asked };
}

test("the next page comes by itself, and again when it has failed", async () => {
  const first = Array.from({ length: 20 }, (_, index) => createEntry(index));
  // Used up by shift: the first request with a cursor gets the 503, and a later one finds the
  // array empty and falls through ?? to the page with Entry 20.
  const failures = [503];
  const { page, asked } = await openLibrary("/library", (query) =>
    query.get("cursor")
      ? (failures.shift() ?? { data: [createEntry(20)], hasMore: true, nextCursor: "next" })
      : { data: first, hasMore: true, nextCursor: "next" },
  );
  await page.getByRole("heading", { name: "Entry 0" }).waitFor();
  expect(asked).toEqual(["?search=&orderBy=HIGHEST_SCORE"]);
  // The 10 upvotes less the 4 downvotes make the 6 that is in sight, and the score of 0.7142 reads
  // as 71.4%.
  const counts = "10 upvotes, 4 downvotes (score 71.4%)";
  expect(await page.getByRole("img", { name: counts }).first().innerText()).toBe("6");

  // Scrolling to the last of the 20 entries is enough to ask for the next page; nothing is
  // clicked.
  await page.getByRole("heading", { name: "Entry 19" }).scrollIntoViewIfNeeded();
  await page.getByText("Unable to load Community Library entries.").waitFor();
  // A failed next page must not take away the entries that were read before it.
  expect(await page.getByRole("heading", { name: "Entry 0" }).count()).toBe(1);
  await page.getByRole("button", { name: "Try again" }).click();
  await page.getByRole("heading", { name: "Entry 20" }).waitFor();
  // The cursor came a second time: that would go on for ever.
  expect(await page.getByRole("button", { name: "Load More" }).count()).toBe(0);
  expect(page.errors).toEqual([]);
});

test("an entry is there before the list, which follows the search", async () => {
  const { page, asked } = await openLibrary("/library/entry1?search=old", () => ({
    ...{ data: [], hasMore: false, nextCursor: null },
  }));
  const entry = page.getByRole("dialog", { name: "Entry 1" });
  await entry.waitFor();
  // The list is still deferred while the entry is open. Its first request leaves after Escape has
  // closed the entry.
  expect(asked).toEqual([]);
  await page.keyboard.press("Escape");
  await page.getByText("No matching entries.").waitFor();
  const search = page.getByRole("searchbox");
  expect(await search.inputValue()).toBe("old");

  // Two changes in quick succession, which the delay of the search has to join into one navigation
  // to dates.
  await search.fill("date");
  await search.press("s");
  await page.waitForURL("**/library?search=dates");
  await page.locator("a[href*='search=dates']").first().waitFor();
  // The first request, for old, is cut off. What remains shows that date alone was not asked for,
  // and that the order stays HIGHEST_SCORE, since a search that follows another does not switch to
  // RELEVANCE.
  expect(asked.slice(1)).toEqual(["?search=dates&orderBy=HIGHEST_SCORE"]);
  // The address now changes without typing, so the field has to take its text from there.
  await page.evaluate(() => history.back());
  await expect.poll(() => search.inputValue()).toBe("old");
  expect(page.errors).toEqual([]);
});
