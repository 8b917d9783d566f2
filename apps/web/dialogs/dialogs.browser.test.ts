/*
 * Drives the dialogs and the error page in a real browser, with the server's answers replaced by
 * routes. Before each test the shared page is loaded afresh and draws the dialogs of the fixture.
 * The tests of the error page then load it once more and draw a failing page instead. Code passed
 * to `evaluate` runs in the browser and imports the modules there.
 */
import { beforeAll, beforeEach, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

// One page for all tests, which then has the sources at hand.
let page: Awaited<ReturnType<typeof openModulePage>>;
beforeAll(async () => {
  page = await openModulePage({ reducedMotion: "reduce", acceptDownloads: true });
});

beforeEach(async () => {
  // Routes outlive a navigation, so those of the test before must go first.
  await page.unrouteAll();
  await page.goto(new URL("/blank", page.url()).href);
  await page.evaluate(async () => {
    const { openDialogsPage } = await import("/apps/web/dialogs/dialogs-page.fixture.tsx");
    await openDialogsPage();
  });
});

const open = (dialog: "changelogDialogHandle" | "licensesDialogHandle") =>
  page.evaluate(async (dialog) => {
    // Imported within the page, this is the module that the drawn dialogs use, so the handle
    // reaches the mounted root.
    const handles = await import("/apps/web/connections/index.ts");
    handles[dialog].open(null);
  }, dialog);

test("a question mark lists the shortcuts of the moment, unless it is typed", async () => {
  const help = page.getByRole("dialog", { name: "Keyboard Shortcuts" });
  const completions = help.getByText("Show autocomplete suggestions in a regex field");
  // Typed into a field, the question mark is text and must open nothing.
  await page.getByRole("textbox", { name: "A field of the page" }).press("?");
  expect(await help.count()).toBe(0);
  // Takes the focus off the field, so that the next key goes to the page and not into the text.
  await page.locator("main").evaluate(() => (document.activeElement as HTMLElement).blur());
  await page.keyboard.press("?");
  await completions.waitFor();
  const findNext = help.locator("dt", { has: page.getByLabel("F3", { exact: true }) });
  // The snapshot spans several lines, which the `s` flag lets the dots cross.
  expect(await findNext.ariaSnapshot()).toMatch(/Control \+ G.*or.*F3/s);

  // Over another dialog it lists only what works there.
  await page.keyboard.press("Escape");
  // The next shortcut must not meet the help while it is still open.
  await help.waitFor({ state: "detached" });
  await page.keyboard.press("Control+Shift+Comma");
  // Waits until the settings are open, and puts the focus on something that takes no text.
  await page.getByRole("button", { name: "Restore defaults" }).focus();
  await page.keyboard.press("?");
  await help.getByText("Settings", { exact: true }).waitFor();
  // Counted only after the list has been drawn, since a count does not wait.
  expect(await completions.count()).toBe(0);
});

test("the news are read by version, and without any the dialog says so", async () => {
  // A route added later goes before the earlier ones, so each call changes the answer for the next
  // opening.
  const changelog = (body: string | null) =>
    page.route("**/static/assets/changelog.md", (route) =>
      body === null ? route.fulfill({ status: 404 }) : route.fulfill({ body }),
    );
  const close = async () => {
    await page.getByRole("button", { name: "Close" }).click();
    await page.getByRole("dialog").waitFor({ state: "detached" });
  };
  // The window is low and each release has thirty paragraphs, so the second one begins out of
  // sight.
  await page.setViewportSize({ width: 1000, height: 400 });
  const lines = "A line\n\n".repeat(30);
  await changelog(
    `# 1.1.0 - soon\n${lines}# 1.0.0\n[bad](javascript:alert(1)) [good](https://example.org)\n${lines}`,
  );
  await open("changelogDialogHandle");
  const first = page.getByRole("region", { name: "1.0.0" });
  await first.getByText("A line").first().waitFor();
  await page.getByRole("link", { name: "1.0.0" }).click();
  // Read once without polling, which works because the popup scrolls with the behavior `instant`.
  expect(await first.evaluate((element) => element.getBoundingClientRect().top)).toBeLessThan(50);
  const links = first.locator("a");
  // The `javascript:` link stays as an element but has no `href`; the other keeps its address.
  expect(await links.evaluateAll((all) => all.map((link) => link.getAttribute("href")))).toEqual([
    null,
    "https://example.org",
  ]);
  await close();

  // Text without a release heading gives no releases, which is not the same as the failed fetch
  // below.
  await changelog("Nothing yet");
  await open("changelogDialogHandle");
  await page.getByText("No release notes are available yet.").waitFor();
  await close();
  await changelog(null);
  await open("changelogDialogHandle");
  await page.getByText("Unable to fetch content, please try again later").waitFor();
});

test("licences are read one by one and saved together", async () => {
  const file = "**/static/third-party-notices.json";
  // Fails the first request only, to bring up the error and its button.
  await page.route(file, (route) => route.abort(), { times: 1 });
  await open("licensesDialogHandle");
  await page.getByText("Unable to load licenses.").waitFor();
  const download = page.getByRole("button", { name: "Download notices" });
  expect(await download.isDisabled()).toBe(true);

  // Compared by character codes, "Å" would come after "z". The saved file below has it first, as a
  // reader would look for it.
  const notices = { "zod@1.0.0": "Free\nas air", "Ångström@2.0.0": "Free" };
  const sources = { one: "https://example.org/one.tar", two: "/static/assets/sources/two.tar" };
  await page.route(file, (route) => route.fulfill({ json: { notices, sources } }));
  await page.getByRole("button", { name: "Retry" }).click();
  await page.getByRole("region", { name: "Ångström@2.0.0" }).waitFor();
  // Begins to wait before the click, so that the download cannot be missed.
  const saved = page.waitForEvent("download");
  await download.click();
  expect((await saved).suggestedFilename()).toBe("THIRD-PARTY-NOTICES.txt");
  const chunks = await (await (await saved).createReadStream()).toArray();
  expect(Buffer.concat(chunks).toString()).toBe(
    "Ångström@2.0.0\n\nFree\n\nzod@1.0.0\n\nFree\nas air\n",
  );

  await page.getByRole("combobox", { name: "Component" }).click();
  await page.getByRole("option", { name: "Source archives" }).click();
  const links = page.getByRole("region", { name: "Source archives" }).getByRole("link");
  // The `https` address opens in a new tab, and the path on the same server is downloaded.
  expect(
    await links.evaluateAll((all) =>
      all.map((link) => [link.getAttribute("target"), link.hasAttribute("download")]),
    ),
  ).toEqual([
    ["_blank", false],
    [null, true],
  ]);
  // The fixture's runtime rejects this call, and its message must reach the user.
  await page.getByRole("button", { name: "Open Chromium credits" }).click();
  await page.getByText("There are no credits here.").waitFor();
});

test("a page that no server has answered opens by itself when one does", async () => {
  await page.goto(new URL("/blank", page.url()).href);
  await page.evaluate(async () => {
    const { openFailingPage } = await import(
      "/apps/web/dialogs/route-error/route-error.fixture.tsx"
    );
    // The first load takes the 503. The next finds the list empty and succeeds.
    const answers = [503];
    await openFailingPage(async () => {
      const status = answers.shift();
      await new Promise((resolve) => setTimeout(resolve));
      if (status) throw new Response(null, { status });
      return null;
    });
  });
  // Nothing is pressed between these two waits: the page has to try again by itself.
  await page.getByText("The server does not answer.").waitFor();
  await page.getByText("The page itself").waitFor();
});

test("a page that failed asks for its data again", async () => {
  await page.goto(new URL("/blank", page.url()).href);
  await page.evaluate(async () => {
    const { openFailingPage } = await import(
      "/apps/web/dialogs/route-error/route-error.fixture.tsx"
    );
    // The first load fails with 502, and the one after the button is pressed with 404.
    const answers = [502, 404];
    await openFailingPage(() => {
      const status = answers.shift();
      if (status) throw new Response(null, { status });
      return null;
    });
  });
  await page.getByRole("heading", { name: "This page didn’t load as intended." }).waitFor();
  expect(await page.title()).toBe("sievelab: 502 This page didn’t load as intended.");
  await page.getByRole("button", { name: "Reload page" }).click();
  const heading = page.getByRole("heading", { name: "Match not found." });
  await heading.waitFor();
  // A name given to `getByRole` also matches a part of the heading, so the whole text is compared
  // here.
  expect(await heading.innerText()).toBe("Match not found.");
  // The focus may arrive after the heading is drawn, hence the polling.
  await expect.poll(() => heading.evaluate((it) => it === document.activeElement)).toBe(true);
  // For a 404 the page offers no reload.
  expect(await page.getByRole("button", { name: "Reload page" }).count()).toBe(0);
});
