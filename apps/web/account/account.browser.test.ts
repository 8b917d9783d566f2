/*
 * Drives the account page in a real browser against answers made up in openAccount. That helper
 * records what the page asks for and what it changes, and the tests compare these records with
 * what is on screen. The tests cover the address, failing lists, refreshing on focus, and the
 * dialog for title and tags.
 */
import type { AccountHistoryItem } from "@sievelab/schemas";
import type { Route } from "playwright-core";
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

/**
 * Has no title of its own, so the card's link and the dialog's placeholder fall back to the
 * library title "Dates". Four tags are enough to make the card leave one out.
 */
const item: AccountHistoryItem = {
  ...{ permalinkFragment: "abc123", version: 3, preferredEditorMode: "match", title: null },
  ...{ libraryTitle: "Dates", flavor: null, regex: "a+", isPrivate: false, isLocked: true },
  ...{ isLibraryEntry: false, isFavorite: false, isOwner: true, dateAdded: "2026-01-01" },
  ...{ tags: ["a", "b", "c", "d"], permalinkDeleteCode: null, permalinkVersionDeleteCode: null },
};

/** Opens the account of somebody who is signed in; the lists are answered as `lists` says by then. */
async function openAccount(address: string, lists = { status: 200 }) {
  const page = await openModulePage({ reducedMotion: "reduce" });
  const asked: string[] = [];
  const changes: string[] = [];
  await page.route("**/api/user/**", (route) => {
    const { pathname, search } = new URL(route.request().url());
    // Changes must be caught before the path is looked at: saving tags also ends in /tags and
    // would otherwise get the list of tags as its answer.
    if (route.request().method() !== "GET") {
      changes.push(`${pathname} ${route.request().postData()}`);
      // Saving a title fails and any other change succeeds, which gives the last test its
      // half-refused save.
      return route.fulfill({ json: null, status: pathname.endsWith("/title") ? 500 : 200 });
    }
    if (pathname.endsWith("/tags")) return route.fulfill({ json: { tags: ["a", "d"] } });
    // Keeps the part that differs: /api/user/history/mine/1?filterTags=d is noted as
    // mine/1?filterTags=d.
    asked.push(pathname.replace("/api/user/history/", "") + search);
    // The status is read at each answer, so a test can change lists.status while the page is open.
    // Three pages give the first one a next page to go to.
    return route.fulfill({ status: lists.status, json: { data: [item], pages: 3 } });
  });
  const shell = await page.evaluateHandle(() => import("/apps/web/shell/start/page.fixture.ts"));
  await shell.evaluate(
    ({ startPage, newTab, anna }, address) => startPage("workspace", newTab, address, anna),
    address,
  );
  return { page, asked, changes };
}

test("the address says which workspaces are listed", async () => {
  const { page, asked } = await openAccount("/account/mine?page=-3&filterTags=d&x=1");
  const card = page
    .getByRole("listitem")
    .filter({ has: page.getByRole("link", { name: "Dates" }) });
  await card.waitFor();
  // Page -3 is raised to 1 and the unknown x is not sent. The single entry also shows that loader
  // and list share one request.
  expect(asked).toEqual(["mine/1?filterTags=d"]);
  // Of many tags the first two are shown, and those in the filter.
  expect(await card.innerText()).toMatch(/Version 3\s+Read-only\s+Saved .*\s+a\s+b\s+d\s+\+1 more/);

  await page.getByRole("link", { name: "Next page" }).click();
  await expect.poll(() => asked.at(-1)).toBe("mine/2?filterTags=d");
  await page.getByRole("button", { name: "Clear filters" }).click();
  await expect.poll(() => asked.at(-1)).toBe("mine/1");
  // Clearing the filter drops the page as well, but leaves the parameter that is not the account's
  // own.
  await expect.poll(() => new URL(page.url()).search).toBe("?x=1");
  await page.getByRole("link", { name: "My Favorites" }).click();
  await page.getByRole("heading", { name: "My Favorites" }).waitFor();
  expect(page.errors).toEqual([]);
});

test("a list that fails can be asked for again", async () => {
  const lists = { status: 503 };
  const { page } = await openAccount("/account/all", lists);
  await page.getByText("Unable to load your account data.").waitFor();
  // Playwright tries the route added last first, so requests for lists now stop here unanswered,
  // and the page stays busy for as long as the test needs.
  const held: Route[] = [];
  await page.route("**/api/user/history/**", (route) => void held.push(route));
  const retry = page.getByRole("button", { name: "Try again" });
  // The page may still be at it by itself.
  const askAgain = async () => {
    await retry.press("Enter");
    return held.length;
  };
  await expect.poll(askAgain).toBe(1);
  // Whoever pressed it by keyboard stays there until there is something else to see.
  await retry.and(page.locator("[aria-busy=true]:focus")).waitFor();
  // Must come before the fallback, which hands the held request to the handler in openAccount, and
  // that reads the status as it answers.
  lists.status = 200;
  await held[0]!.fallback();
  await page.getByRole("link", { name: "Dates" }).waitFor();
});

test("a list comes by itself when the server answers again", async () => {
  const lists = { status: 503 };
  const { page } = await openAccount("/account/all", lists);
  const problem = page.getByText("Unable to load your account data.");
  await problem.waitFor();
  // Nothing is pressed from here on: the page has to ask again without help.
  lists.status = 200;
  await page.getByRole("link", { name: "Dates" }).waitFor();
  expect(await problem.count()).toBe(0);
});

test("what another tab has changed is shown, and stays when something else is changed here", async () => {
  const { page, asked, changes } = await openAccount("/account/mine");
  await page.getByRole("link", { name: "Dates" }).waitFor();
  // Compared with a count taken beforehand, since only a further request matters, not how many
  // there were.
  const before = asked.length;
  await page.evaluate(() => window.dispatchEvent(new Event("focus")));
  await expect.poll(() => asked.length).toBeGreaterThan(before);
  await page.getByRole("button", { name: "Workspace actions" }).click();
  await page.getByRole("menuitem", { name: "Edit personal title and tags" }).click();
  await page.getByRole("button", { name: "Remove b" }).click();
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByText("Successfully updated title and tags").first().waitFor();
  // The untouched title is not sent. The tags go together with those known before the edit, so the
  // removal of b can be told from a tag never seen here.
  expect(changes).toEqual([
    '/api/user/history/abc123/tags {"tags":["a","c","d"],"known":["a","b","c","d"]}',
  ]);
});

test("title and tags are saved together, and stay in the dialog when one is refused", async () => {
  const { page, changes } = await openAccount("/account/mine");
  await page.getByRole("button", { name: "Workspace actions" }).click();
  await page.getByRole("menuitem", { name: "Edit personal title and tags" }).click();
  const title = page.getByPlaceholder("Dates");
  await title.and(page.locator(":focus")).fill("Mine");
  await page.getByRole("button", { name: "Remove b" }).click();
  await title.press("Enter");
  await page.getByText("Unable to update title and tags").first().waitFor();
  // Both requests go out although the title is refused, so one failure does not hold back the
  // other.
  expect(changes).toEqual([
    '/api/user/history/abc123/title {"title":"Mine"}',
    '/api/user/history/abc123/tags {"tags":["a","c","d"],"known":["a","b","c","d"]}',
  ]);
  // The dialog is still open, with the focus in the title and the typed text kept for another try.
  await title.and(page.locator(":focus")).waitFor();
  expect(await title.inputValue()).toBe("Mine");
});
