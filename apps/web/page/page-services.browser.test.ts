/*
 * Drives a real browser page through the notices and the marks of new features, from the click to
 * what the user then sees. Every test starts with its own openPage, which has the browser load the
 * fixture and draw it, and then works through buttons, texts, the window title and the local
 * storage. What the fixture returns stays in the browser, and the tests reach it through a handle.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

async function openPage() {
  const page = await openModulePage();
  // Long after the first features came out.
  await page.clock.setFixedTime("2030-01-01");
  // A handle, because the result holds a function, which cannot be copied out of the browser;
  // services.evaluate later calls it in there.
  const services = await page.evaluateHandle(async () => {
    const { openPage } = await import("/apps/web/page/page-services.fixture.tsx");
    return openPage();
  });
  return { page, services };
}

test("notices are shown from anywhere, changed, and closed once", async () => {
  const { page, services } = await openPage();
  const click = (name: string) => page.getByRole("button", { name }).first().click();
  await page.getByText("Shown at once").waitFor();
  await services.evaluate(({ showToast }) => showToast("From outside", { timeout: 0 }));
  await page.getByRole("dialog", { name: "From outside" }).waitFor();
  await click("Change");
  await page.getByText("Changed").waitFor();
  expect(await page.title()).toBe("sievelab: 0 closed");
  // The second click asks for a notice that was already told to close. The title must still count
  // one closing, and it also shows that onClose outlives the change to "Changed", whose options
  // have none.
  await click("Take away");
  await click("Take away");
  await page.getByText("Changed").waitFor({ state: "detached" });
  expect(await page.title()).toBe("sievelab: 1 closed");
  expect(page.errors).toEqual([]);
});

test("a new feature is pointed out until it was seen or is no longer new", async () => {
  const { page } = await openPage();
  const getLabels = () => page.getByRole("button", { name: /whats-new|export/ }).allTextContents();
  // At the fixed time export-matches is years past its 7 days, so the plain button has no mark.
  // With a ttl of Infinity the limit is Infinity too, which no age exceeds.
  expect(await getLabels()).toEqual([
    "New: whats-new",
    "New: whats-new",
    "export-matches",
    "New: export-matches",
  ]);
  await page.getByRole("button", { name: "New: whats-new" }).first().click();
  // Without exact, the name would also match "New: export-matches". This click stores nothing, as
  // markSeen returns early for a feature whose time is over; the pattern below allows a single
  // entry.
  await page.getByRole("button", { name: "export-matches", exact: true }).click();
  expect(await getLabels()).toEqual([
    "whats-new",
    "whats-new",
    "export-matches",
    "New: export-matches",
  ]);
  const stored = await page.evaluate(() => localStorage.getItem("new-feature-indicator"));
  expect(stored).toMatch(/^\["v[\d.]+-whats-new"\]$/);
});

test("news that were read in one tab are over in all, and there are none for a new user", async () => {
  const { page } = await openPage();
  // A page of the same context shares the local storage, and a change there raises the storage
  // event only in the other pages.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await other.evaluate(async () => {
    (await import("/apps/web/page/page-services.fixture.tsx")).openPage();
  });
  await other.getByText("New: whats-new").first().waitFor();
  await page.getByText("New: whats-new").first().click();
  await other.getByText("New: whats-new").first().waitFor({ state: "detached" });

  const greet = () =>
    page.evaluate(async () => {
      (await import("/apps/web/page/new-features.ts")).skipNewsForNewUser();
      return localStorage.getItem("new-feature-indicator");
    });
  await page.evaluate(() => localStorage.clear());
  expect(await greet()).toMatch(/-whats-new"\]$/);
  // Any entry makes the user a known one, so the list stays unwritten and the news will be shown.
  await page.evaluate(() => {
    localStorage.clear();
    localStorage.setItem("anything", "1");
  });
  expect(await greet()).toBeNull();
});
