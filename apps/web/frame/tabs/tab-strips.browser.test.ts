/*
 * Drives the tab strips in a real browser page with mouse and keyboard. Each test calls `open`,
 * which reloads the shared page, runs one function of the fixture inside it and returns helpers to
 * find the tabs. The tests then act as a user would and read the result from the page, or from the
 * store through its handle. Since the page is shared, a test may rely on nothing that an earlier
 * one left behind.
 */
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";
import type { AppStore } from "../../store/index.ts";

/**
 * Only a type, so the fixture is not loaded into the test process; it runs in the page alone.
 */
type Fixture = typeof import("./tab-strips.fixture.tsx");
type Name = "openTestStrings" | "openPinnedTabs" | "openRunStatus";

// One page for all tests, which then has the sources at hand.
let page: Awaited<ReturnType<typeof openModulePage>>;
beforeAll(async () => {
  page = await openModulePage({ reducedMotion: "reduce" });
});

/**
 * `N` ties the values to the chosen function, so `open("openTestStrings", 3)` compiles and
 * `open("openPinnedTabs", 3)` does not.
 */
async function open<N extends Name>(name: N, ...values: Parameters<Fixture[N]>) {
  // The reload drops the store and the drawn tabs of the test before, and the size is set again
  // because some tests change it.
  await page.reload();
  await page.setViewportSize({ width: 900, height: 500 });
  // The store lives in the page and has functions, which cannot be copied out. A handle lets a
  // test run code on it there.
  const store = await page.evaluateHandle(
    async ({ name, values }) => {
      const fixture: Fixture = await import("/apps/web/frame/tabs/tab-strips.fixture.tsx");
      // The compiler cannot tell that the values belong to the function of this name.
      return (fixture[name] as (...values: unknown[]) => Promise<AppStore>)(...values);
    },
    { name, values },
  );
  // Without `exact`, "Input 1" would also match "Input 10".
  const tab = (label: string) => page.getByRole("tab", { name: label, exact: true });
  // Reads the tabs that are drawn at this moment, in their order, and does not wait. After a
  // change that takes time it has to be polled.
  const getTabs = () => page.getByRole("tab").allInnerTexts();
  return { store, tab, getTabs };
}

test("one panel stays while tabs are chosen by mouse and keyboard", async () => {
  const { tab } = await open("openTestStrings", 3);
  const panel = page.getByRole("tabpanel");
  // The text area of the fixture keeps its own text, so "typed" would be lost if choosing a tab
  // mounted a new panel.
  await panel.getByRole("textbox").fill("typed");
  await tab("Quiet night").click();
  expect(await tab("Quiet night").getAttribute("aria-selected")).toBe("true");
  // The arrow only moves the focus to the next tab; Enter chooses it.
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("Enter");
  expect(await tab("Input 3").getAttribute("aria-selected")).toBe("true");
  expect(await panel.getByRole("textbox").inputValue()).toBe("typed");

  // The menu of the tab in focus comes next, then what follows the tabs.
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await page.getByRole("menuitem", { name: "Move left" }).click();
  // Default names count places. The third tab moved to the second place, so "Input 3" is now
  // called "Input 2".
  expect(await page.getByRole("tab").nth(1).innerText()).toBe("Input 2");
  expect(page.errors).toEqual([]);
});

test("a command of the menu finds the focus where it needs it", async () => {
  const { tab } = await open("openTestStrings", 2);
  await tab("Quiet night").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Find…" }).click();
  // The closing menu gives the focus back to the tab, so the focus is read only once the menu is
  // gone.
  await page.getByRole("menu").waitFor({ state: "detached" });
  expect(await page.evaluate(() => document.activeElement?.tagName)).toBe("TEXTAREA");
});

test("tabs are renamed, and get their default name back", async () => {
  const { tab, getTabs } = await open("openTestStrings", 3);
  await tab("gateway.log").focus();
  await page.keyboard.press("F2");
  const dialog = page.getByRole("dialog", { name: "Rename gateway.log" });
  const save = dialog.getByRole("button", { name: "Save" });
  const input = dialog.getByRole("textbox");
  await expect.poll(() => page.evaluate(() => getSelection()?.toString())).toBe("gateway.log");
  // Nothing can be saved while the name is unchanged.
  expect(await save.isDisabled()).toBe(true);
  // The whole name is selected, so the space replaces it. A blank name counts as none, and the
  // first tab is "Input 1" again.
  await page.keyboard.type(" ");
  await page.keyboard.press("Enter");
  await dialog.waitFor({ state: "detached" });
  expect(await getTabs()).toEqual(["Input 1", "Quiet night", "Input 3"]);

  await tab("Input 1").dblclick();
  await input.waitFor({ state: "detached" });
  const next = page.getByRole("dialog", { name: "Rename Input 1" });
  // The default name is no change either, so it cannot be saved as a name of the tab's own.
  await next.getByRole("textbox").fill("Input 1");
  expect(await next.getByRole("button", { name: "Save" }).isDisabled()).toBe(true);
  // Of the 130 letters 120 are kept, as the counter tells.
  await next.getByRole("textbox").fill("x".repeat(130));
  await next.getByText("120/120").waitFor();
  await page.keyboard.press("Escape");
  await next.waitFor({ state: "detached" });
  expect((await getTabs())[0]).toBe("Input 1");
});

test("only a test string with text is deleted after a question, until the user has had enough", async () => {
  const { store, tab, getTabs } = await open("openTestStrings", 4);
  // The last test string of the fixture has no text, so it goes without a question.
  await tab("Input 4").click({ button: "middle" });
  await expect.poll(getTabs).toEqual(["gateway.log", "Quiet night", "Input 3"]);

  // This one holds "text 2", so the question comes. Its checkbox also turns off the setting that
  // is read below.
  await tab("Input 3").click({ button: "middle" });
  const question = page.getByRole("alertdialog", { name: "Delete Input 3?" });
  await question.getByText("Don't ask again").click();
  await question.getByRole("button", { name: "Delete test string" }).click();
  await expect.poll(getTabs).toEqual(["gateway.log", "Quiet night"]);
  expect(await store.evaluate((store) => store.getState().settings.confirmTabDeletion)).toBe(false);

  await tab("gateway.log").click({ button: "middle" });
  await expect.poll(getTabs).toEqual(["Quiet night"]);
  // The last tab left cannot be deleted: the middle button does nothing, and the entry in the menu
  // is disabled.
  await tab("Quiet night").click({ button: "middle" });
  await tab("Quiet night").click({ button: "right" });
  const remove = page.getByRole("menuitem", { name: "Delete" });
  expect(await remove.getAttribute("aria-disabled")).toBe("true");
});

test("a strip that is only read has neither menus nor names to change", async () => {
  const { tab } = await open("openTestStrings", 2, true);
  // Tries every way to a dialog, a menu or a deletion; the counts below show that none of them
  // worked.
  await tab("gateway.log").dblclick();
  await page.keyboard.press("F2");
  await tab("gateway.log").click({ button: "right" });
  await tab("gateway.log").click({ button: "middle" });
  expect(await page.getByRole("tab").count()).toBe(2);
  expect(await page.getByRole("dialog").count()).toBe(0);
  expect(await page.getByRole("menu").count()).toBe(0);
  expect(await page.getByRole("button", { name: "Tab actions" }).count()).toBe(0);
});

test("dragged tabs leave a pinned one in its place", async () => {
  const { tab, getTabs } = await open("openPinnedTabs");
  const drag = async (from: string, to: string) => {
    const [start, end] = [await tab(from).boundingBox(), await tab(to).boundingBox()];
    // The button goes down inside the tab, and a first move of 20 pixels comes before the long
    // one, whose 8 steps let the row follow the pointer.
    await page.mouse.move(start!.x + 40, start!.y + 10);
    await page.mouse.down();
    await page.mouse.move(start!.x + 60, start!.y + 10);
    await page.mouse.move(end!.x + 40, end!.y + 60, { steps: 8 });
    await page.mouse.up();
  };
  await drag("Layer d", "Layer b");
  await expect.poll(getTabs).toEqual(["Layer a", "Layer d", "Layer b", "Layer c"]);
  // "Layer d" already leads the movable tabs, so dropping it on the pinned one changes nothing,
  // and the pinned one itself cannot be dragged.
  await drag("Layer d", "Layer a");
  await drag("Layer a", "Layer c");
  expect(await getTabs()).toEqual(["Layer a", "Layer d", "Layer b", "Layer c"]);

  await tab("Layer a").click({ button: "middle" });
  await tab("Layer a").click({ button: "right" });
  // The pinned tab has no callbacks of its own and may not be moved or deleted, which leaves one
  // entry.
  expect(await page.getByRole("menuitem").allInnerTexts()).toEqual(["Rename"]);
});

test("the selected tab stays in view, and hidden ones show at the ends of the row", async () => {
  // Thirty tabs are still all drawn, but at no less than 36 pixels each they need 1080, more than
  // the window's 900.
  const { tab } = await open("openTestStrings", 30);
  const row = page.getByRole("tablist");
  const getHiddenEnds = () =>
    row.evaluate(({ dataset }) => [dataset.scrollLeft, dataset.scrollRight]);
  expect(await getHiddenEnds()).toEqual(["false", "true"]);
  await row.evaluate((element) => element.scrollTo({ left: 9999 }));
  await expect.poll(getHiddenEnds).toEqual(["true", "false"]);
  // A narrower row scrolls back to the selected tab, which stands at the start.
  await page.setViewportSize({ width: 400, height: 500 });
  await expect.poll(getHiddenEnds).toEqual(["false", "true"]);
  await tab("gateway.log").click();
  // Only its sign is left, and the name is told on hover.
  expect((await tab("gateway.log").boundingBox())!.width).toBe(36);
  await tab("Quiet night").hover();
  await page.locator("[data-side]").getByText("Quiet night").first().waitFor();
  await page.setViewportSize({ width: 4000, height: 500 });
  await expect.poll(getHiddenEnds).toEqual(["false", "false"]);
});

test("of very many tabs only those around the place in view are drawn, and the selected one", async () => {
  const { tab, getTabs } = await open("openTestStrings", 1000);
  const row = page.getByRole("tablist");
  await row.evaluate((element) => element.scrollTo({ left: element.scrollWidth }));
  await tab("Input 1000").click();
  // With 25 tabs in view at the end, groups of ten from index 960 on are drawn, some 40 tabs in
  // all.
  const drawn = await getTabs();
  expect([drawn.length < 100, drawn.at(-1)]).toEqual([true, "Input 1000"]);
  await row.evaluate((element) => element.scrollTo({ left: 0 }));
  await tab("gateway.log").waitFor();
  // Its place is now far outside the drawn groups; it is there only because the selected tab is
  // never left out.
  expect(await tab("Input 1000").getAttribute("aria-selected")).toBe("true");
  const places = await Promise.all(
    ["Input 20", "Input 1000"].map(async (name) => (await tab(name).boundingBox())!.x),
  );
  // Each tab has its place, wherever others are left out.
  expect(places[1]! - places[0]!).toBe(980 * 36);
});

test("a short run leaves the sign of the status before it standing", async () => {
  await open("openRunStatus");
  const icon = page.locator("#root svg");
  await icon.waitFor();
  await page.clock.install();
  // From here on the page's time moves only with `runFor`, so the 24 and 25 milliseconds below are
  // exact.
  await page.clock.pauseAt(Date.now() + 1000);
  const setStatus = (status: string) =>
    page.evaluate((status) => Reflect.get(window, "setStatus")(status), status);
  // Polls from the test process, which the stopped clock of the page does not hold up.
  const isSign = (name: string) => expect.poll(() => icon.getAttribute("class")).toContain(name);
  await setStatus("running");
  // At 24 milliseconds the sign of "negative", the status at the start, still stands; at 25,
  // further down, the running one has replaced it. Other statuses show without this delay.
  await page.clock.runFor(24);
  await isSign("lucide-circle-minus");
  await setStatus("success");
  await isSign("lucide-circle-check");
  await setStatus("running");
  await page.clock.runFor(25);
  await isSign("lucide-loader-circle");
  await setStatus("error");
  await isSign("lucide-circle-alert");
});
