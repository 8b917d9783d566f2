import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

/**
 * Gives a handle, as the module has to stay in the page: its functions and its growing list work
 * only there, and evaluate brings back copies of plain data.
 */
const load = (page: Page) =>
  page.evaluateHandle(() => import("/apps/web/shell/start/page.fixture.ts"));

test("an editor page starts from its tab and leaves the settings to the shell page", async () => {
  const page = await openModulePage();
  const shell = await load(page);
  const readSent = () => shell.evaluate(({ sent }) => sent.map(([name]) => name));
  await shell.evaluate(({ startPage, newTab }) => startPage("workspace", newTab));
  await expect.poll(readSent).toContain("workspaceStarted");
  expect(
    await shell.evaluate(({ sent }) => sent.find(([name]) => name === "workspaceStarted")),
  ).toEqual(["workspaceStarted", true]);
  expect(await page.locator("#app-loading").count()).toBe(0);
  const pattern = page.getByRole("textbox", { name: "Regular expression" });
  // Waits until the field has the focus as well, which it must get without a click.
  await pattern.and(page.locator(":focus")).waitFor();
  const root = page.locator("html");
  expect(await root.getAttribute("data-text-size")).toBe("medium");

  await page.evaluate(async () => {
    const { settingsUpdated } = await import("/apps/web/store/index.ts");
    window.desktopEditor?.store.dispatch(settingsUpdated({ textSize: "large" }));
  });
  expect(await readSent()).toContain("changePreference");
  // The change has only been sent to the shell so far. The page takes on the new size once the
  // shell pushes the preferences back, as the next step does.
  expect(await root.getAttribute("data-text-size")).toBe("medium");
  await shell.evaluate(({ push, settings }) =>
    push("onPreferences", { ...settings, textSize: "large" }),
  );
  expect(await root.getAttribute("data-text-size")).toBe("large");
  expect(page.errors).toEqual([]);
});

test("the shell page publishes its settings before any tab opens, and again after a change", async () => {
  const page = await openModulePage();
  const shell = await load(page);
  await shell.evaluate(({ startPage }) => startPage("shell"));
  const readSent = () => shell.evaluate(({ sent }) => sent.map(([name]) => name));
  await expect.poll(readSent).toContain("startWorkspaces");
  const sent = await readSent();
  // Compares the first call of each kind, so later publications do not matter.
  expect(sent.indexOf("publishPreferences")).toBeLessThan(sent.indexOf("startWorkspaces"));

  await shell.evaluate(({ push }) =>
    push("onPreferenceChange", {
      type: "settings/settingsUpdated",
      payload: { textSize: "small" },
    }),
  );
  // The settings were published once at the start, so the last record is the one that follows the
  // change.
  const published = await shell.evaluate(
    ({ sent }) => sent.findLast(([name]) => name === "publishPreferences")?.[1],
  );
  expect(published).toMatchObject({ textSize: "small" });
  expect(await page.locator("html").getAttribute("data-text-size")).toBe("small");
  expect(page.errors).toEqual([]);
});

/**
 * The first id becomes the active tab, and no ids at all stand for a window whose last tab is
 * gone. The ids are passed as an argument because the inner function runs in the page and cannot
 * see the test's variables.
 */
const showTabs = (shell: Awaited<ReturnType<typeof load>>, ...ids: string[]) =>
  shell.evaluate(
    ({ push }, ids) =>
      push("onTabModel", {
        tabs: ids.map((id) => ({ id, viewKey: "match" })),
        activeId: ids[0] ?? null,
        activeStatus: null,
      }),
    ids,
  );

test("every click on a tab is told, also on the marked one, in whose place another may be about to come", async () => {
  const page = await openModulePage();
  const shell = await load(page);
  await shell.evaluate(({ startPage }) => startPage("shell"));
  await page.getByRole("button", { name: "New tab" }).waitFor();
  await showTabs(shell, "first", "second");
  await page.getByRole("tab").nth(1).click();
  // No new model has been pushed since, so the first tab is still the marked one when it is
  // clicked.
  await page.getByRole("tab").first().click();
  const selected = await shell.evaluate(({ sent }) =>
    sent.flatMap(([name, id]) => (name === "selectWorkspace" ? [id] : [])),
  );
  expect(selected).toEqual(["second", "first"]);
});

test("the shell page stays in front while the last tab makes room for a new one", async () => {
  const page = await openModulePage();
  const shell = await load(page);
  await shell.evaluate(({ startPage }) => startPage("shell"));
  // Lists the layers in the order they were set, without repeats in a row: workspace, workspace,
  // modal becomes workspace, modal.
  const readLayers = () =>
    shell.evaluate(({ sent }) =>
      sent
        .flatMap(([name, , layer]) => (name === "setShellLayout" ? [layer] : []))
        .filter((layer, index, all) => layer !== all[index - 1]),
    );
  await page.getByRole("button", { name: "New tab" }).waitFor();
  await showTabs(shell, "first", "second");
  await expect.poll(async () => (await readLayers()).at(-1)).toBe("workspace");
  const closeTab = async () => {
    await page.getByRole("tab").first().click({ button: "middle" });
    await page.getByRole("alertdialog").getByRole("button", { name: "Close tab" }).click();
  };
  await closeTab();
  await expect.poll(async () => (await readLayers()).slice(-2)).toEqual(["modal", "workspace"]);
  // The fixture closes no tabs by itself, so the test pushes the model that remains.
  await showTabs(shell, "second");
  await closeTab();
  // With no other tab to show, "loading" follows the dialog where "workspace" did before, and the
  // empty model pushed next must leave it so.
  await expect.poll(async () => (await readLayers()).slice(-2)).toEqual(["modal", "loading"]);
  await showTabs(shell);
  expect((await readLayers()).at(-1)).toBe("loading");
  expect(page.errors).toEqual([]);
});

test("a tab's page without its workspace does not start, and offers to reload", async () => {
  const page = await openModulePage();
  const shell = await load(page);
  // Without a handoff, takeWorkspace resolves with null. The whole list is compared below, so the
  // page may tell the shell nothing besides the failed start and the reload.
  await shell.evaluate(({ startPage }) => startPage("workspace"));
  await page.getByRole("button", { name: "Reload page" }).click();
  expect(await shell.evaluate(({ sent }) => sent)).toEqual([
    ["workspaceStarted", false],
    ["reload", undefined],
  ]);
});

test("a tab opens also when its address leads nowhere", async () => {
  const page = await openModulePage();
  const shell = await load(page);
  await shell.evaluate(({ startPage, newTab }) => startPage("workspace", newTab, "/nope"));
  await page.getByRole("heading", { name: "Match not found." }).waitFor();
  await expect
    .poll(() => shell.evaluate(({ sent }) => sent))
    .toContainEqual(["workspaceStarted", true]);
  // Also from here a page that needs an account asks for it.
  await page.getByRole("link", { name: "Quiz" }).click();
  // SignInOnRequest is drawn outside the part that the error page replaces, so it still reacts to
  // the address here.
  await expect.poll(() => shell.evaluate(({ sent }) => sent)).toContainEqual(["signIn", undefined]);
  await page.getByRole("link", { name: "Back to the ^start$" }).click();
  await page.getByRole("textbox", { name: "Regular expression" }).waitFor();
  expect(page.errors).toEqual([]);
});
