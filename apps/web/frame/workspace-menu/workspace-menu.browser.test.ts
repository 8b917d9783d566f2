/*
 * Checks in a browser which menu entries each kind of user finds, and which notice follows a press
 * when the request succeeds or fails. All cases share one page, but openMenu loads a blank address
 * before each, so the globals that the fixture replaced for one case are gone in the next.
 */
import { DESKTOP_PRODUCTS } from "@sievelab/shared";
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";
import type { MenuPage } from "./workspace-menu.fixture.tsx";

let page: Awaited<ReturnType<typeof openModulePage>>;
beforeAll(async () => {
  page = await openModulePage({ reducedMotion: "reduce" });
});

async function openMenu(...options: [MenuPage, number?]): Promise<string[]> {
  await page.goto(new URL("/blank", page.url()).href);
  // The callback runs in the browser and cannot see the variables out here, so the options travel
  // as an argument and have to be plain data.
  await page.evaluate(async (options) => {
    const { openMenuPage } = await import(
      "/apps/web/frame/workspace-menu/workspace-menu.fixture.tsx"
    );
    await openMenuPage(...options);
  }, options);
  await page.getByRole("button", { name: "Manage" }).click();
  // The entries are loaded separately from the menu, so its text is read only once the first of
  // them is there.
  await page.locator("[role=menu] button").first().waitFor();
  return (await page.getByRole("menu").innerText()).split("\n");
}

const whole = { permalinkFragment: "aB3dE9", deleteCode: "code", versions: [] };
const version = { ...whole, deleteCode: null, versions: [{ version: 2, deleteCode: "code" }] };
/**
 * It says "Add" because the fixture's title is null and its tags are empty; the owner's title of
 * two spaces gives the same wording.
 */
const account = ["Favorite workspace", "Add personal title and tags"];
const owner = ["Private workspace", "Read-only editor"];

test.each<[string, MenuPage, string[]]>([
  ["signed out", { signedIn: false, deleteCode: whole }, ["Delete Workspace"]],
  ["signed out", { signedIn: false, deleteCode: version }, ["Delete Version"]],
  [
    "its owner",
    { signedIn: true, deleteCode: whole, workspace: { title: "  " } },
    [...account, ...owner, "Delete Workspace", "Change save mode"],
  ],
  [
    "whoever has the server to themselves",
    { signedIn: true, deleteCode: whole, upstream: DESKTOP_PRODUCTS.web.upstream },
    [...account, "Delete Workspace"],
  ],
  [
    "the owner of a library entry",
    { signedIn: true, deleteCode: whole, workspace: { isLibraryEntry: true } },
    [...account, "Delete Community Library Entry", "Change save mode"],
  ],
  [
    "somebody else",
    { signedIn: true, workspace: { isOwner: false, tags: ["date"] } },
    ["Favorite workspace", "Edit personal title and tags", "Change save mode"],
  ],
])("%s finds what they may do", async (_, options, entries) => {
  expect(await openMenu(options)).toEqual(entries);
});

// The news follows from the fixture's workspace: isLocked starts true, so a press turns read-only
// mode off, while isPrivate and isFavorite start false and are turned on.
test.each([
  [200, "Read-only editor", "Read-only mode disabled"],
  [200, "Private workspace", "Workspace is now private"],
  [500, "Private workspace", "Unable to change privacy status"],
  [200, "Favorite workspace", "Added to favorites"],
])("an answer %i to a press on %s is told", async (status, entry, news) => {
  await openMenu({ signedIn: true }, status);
  await page.getByRole("menuitemcheckbox", { name: entry }).click();
  // The menu stays open, and hides the rest of the page from those who listen to it.
  const notice = page.getByRole("dialog", { name: news, includeHidden: true });
  await notice.waitFor();
  const link = notice.getByRole("link", { includeHidden: true });
  // Checked for the failed request too, as its text also carries the link.
  expect(await link.getAttribute("href")).toBe("/r/aB3dE9/latest");
});
