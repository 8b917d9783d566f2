/*
 * Takes a full-screen layer through its life in a browser: a bare list, an entry over it, a switch
 * to another entry, and closing with Escape. The steps build on one another and share one page.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

test("a route's layer opens over the page and closes to the path above", async () => {
  const page = await openModulePage();
  const opened = await page.evaluateHandle(async () => {
    const { openPageWithLayer } = await import("/apps/web/fullscreen/page-with-layer.fixture.tsx");
    return openPageWithLayer();
  });
  const navigate = (path: string) => opened.evaluate(({ navigate }, path) => navigate(path), path);
  const getPath = () => opened.evaluate(({ getPath }) => getPath());
  const countShortcuts = () => opened.evaluate(({ countShortcuts }) => countShortcuts());
  const layer = page.getByRole("dialog", { name: "An entry" });
  await page.getByText("Library").waitFor();
  expect([await layer.count(), await countShortcuts()]).toEqual([0, 1]);

  await navigate("/library/a?search=date#top");
  await layer.getByText("Entry a at /library/a, open").waitFor();
  await page.waitForFunction(() => document.activeElement?.ariaLabel === "Close");
  // The page's own shortcut, counted as 1 before, is out of action while the layer is open.
  expect(await countShortcuts()).toBe(0);
  await navigate("/library/b?search=date#top");
  await layer.getByText("Entry b at /library/b, open").waitFor();

  await page.keyboard.press("Escape");
  await layer.waitFor({ state: "detached" });
  // The parent of /library/b is /library; the search and hash stay because the fixture's route
  // sets preserveLocation.
  expect(await getPath()).toBe("/library?search=date#top");
  expect(await countShortcuts()).toBe(1);
  expect(page.errors).toEqual([]);
});
