/*
 * Drives the settings dialog in a real browser and checks what it shows against what the store
 * holds. One page serves the whole file, and before each test it loads a blank document and mounts
 * the dialogs afresh. `openSettings` opens the dialog through its handle, optionally on one
 * setting, and the tests then find fields by their accessible labels. `state` is a handle to an
 * object living in the page, through which they read or change the store. Since results arrive
 * asynchronously, many expectations poll.
 */
import type { Locator } from "playwright-core";
import { beforeAll, beforeEach, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

type DialogsPage = Awaited<
  ReturnType<typeof import("../dialogs-page.fixture.tsx")["openDialogsPage"]>
>;

let page: Awaited<ReturnType<typeof openModulePage>>;
/**
 * Narrows the browser handle to the one method that the tests use. The callback runs in the page,
 * so it cannot close over variables of the test, and what it returns must survive being
 * serialized.
 */
let state: { evaluate<Value>(read: (page: DialogsPage) => Value): Promise<Value> };

// One page for all tests, which then has the sources at hand.
beforeAll(async () => {
  page = await openModulePage({ reducedMotion: "reduce" });
});

beforeEach(async () => {
  // A new document drops the modules and the store of the test before, which is why the imports
  // below are repeated each time. The size is reset because one test shrinks the window.
  await page.goto(new URL("/blank", page.url()).href);
  await page.setViewportSize({ width: 1280, height: 720 });
  state = await page.evaluateHandle(async () => {
    const { CATALOG_ADDRESSES } = await import("/packages/translations/src/catalog-addresses.ts");
    const addresses = CATALOG_ADDRESSES as Map<string, string>;
    // Points the German catalog at a fixture before the dialogs are mounted, so that a switch to
    // German finds it.
    addresses.set("german.json", "/apps/web/page/languages/german.fixture.json");
    const { openDialogsPage } = await import("/apps/web/dialogs/dialogs-page.fixture.tsx");
    return openDialogsPage();
  });
});

async function openSettings(setting: string | null = null) {
  await page.evaluate(async (setting) => {
    const { settingsDialogHandle } = await import("/apps/web/connections/index.ts");
    settingsDialogHandle.openWithPayload(setting);
  }, setting);
  // Waits for the navigation, which shows that the dialog is up, but not yet that a field is
  // highlighted.
  await page.getByRole("region", { name: "Settings sections" }).waitFor();
}

const readSettings = () =>
  state.evaluate(({ store }): Record<string, unknown> => ({ ...store.getState().settings }));
const getField = (name: string) => page.locator(`[role=group][aria-label="${name}"]`).first();
const highlighted = () => page.locator("[role=group][data-highlighted]");

/** Chooses something else than what is chosen, whatever the control. */
async function changeValue(field: Locator): Promise<void> {
  // Covers the kinds of control in one selector: a switch, a list, a segment that is not pressed,
  // or the button that raises a number. For all but the list, the click itself is the change.
  const controls = "[role=switch], [role=combobox], [aria-pressed=false], [aria-label^=Increase]";
  const control = field.locator(controls).first();
  await control.click();
  if ((await control.getAttribute("role")) !== "combobox") return;
  const list = page.locator("[role=listbox]").filter({ visible: true });
  await list.locator("[role=option][aria-selected=false]").first().click();
  // A list of several choices stays open for the next one.
  if (await list.and(page.locator("[aria-multiselectable]")).count()) {
    await page.keyboard.press("Escape");
  }
  // The next step must not meet a list that is still closing, whose options could be found instead
  // of its own.
  await list.waitFor({ state: "detached" });
}

test("the dialog opens on every setting, and changes it", async () => {
  // Signs the user in first, because the save mode is disabled otherwise and the loop could not
  // change it.
  await state.evaluate(({ store }) => {
    const { user } = store.getState();
    store.dispatch({
      type: "user/sessionUpdated",
      payload: { user: { ...user, signedIn: true }, allowAnonymousAssistantUsage: false },
    });
  });
  // Sets aside two entries of the store that are not settings to be tried here; the rest are
  // compared again after the restore.
  const { updatedAt: _, isRestored: __, ...defaults } = await readSettings();
  const names = Object.keys(defaults);
  // A setting added to or removed from the store must change this number, which draws attention to
  // whether the dialog shows it.
  expect(names).toHaveLength(39);
  for (const name of names) {
    // The dialog is not closed between rounds, so after the first one this also tests moving an
    // open dialog to another setting.
    await openSettings(name);
    await expect
      .poll(() => highlighted().getAttribute("aria-label"), { message: name })
      .toBeTruthy();
    // Looks the field up again by its label, because the highlight is temporary and may end while
    // the value is being changed.
    const field = getField((await highlighted().getAttribute("aria-label"))!);
    const before = await readSettings();
    await changeValue(field);
    await expect
      .poll(async () => (await readSettings())[name], { message: name })
      .not.toEqual(before[name]);
  }
  await page.getByRole("button", { name: "Restore defaults" }).click();
  const question = page.getByRole("alertdialog", { name: "Restore default settings?" });
  await question.getByRole("button", { name: "Restore defaults" }).click();
  expect(await readSettings()).toMatchObject(defaults);
  await question.waitFor({ state: "detached" });
  expect(await page.getByRole("dialog", { name: "Settings" }).isVisible()).toBe(true);
  expect(page.errors).toEqual([]);
});

test("the setting that the user was sent to stands in the middle, and out for eight seconds", async () => {
  await page.setViewportSize({ width: 1000, height: 400 });
  await page.clock.install();
  // From here on, timers in the page advance just when the test says so. The target lies a second
  // ahead because the clock can be moved forward but not back.
  await page.clock.pauseAt(Date.now() + 1000);
  await openSettings("maxExecutionTime");
  const field = getField("Maximum execution time");
  const shown = async () => {
    // With the clock paused, each poll has to push it on a little, or the scrolling and
    // highlighting would never take place.
    await page.clock.runFor(20);
    return highlighted().count();
  };
  await expect.poll(shown).toBe(1);
  const middle = await field.evaluate((element) => {
    const { top, height } = element.getBoundingClientRect();
    const content = element.closest("[role=region], [tabindex='0']")!.getBoundingClientRect();
    // Gives the center of the field as a share of the height of the scrolling area: 0 is its top,
    // 1 its bottom. The check below accepts a deviation of less than 0.05 from the middle.
    return (top + height / 2 - content.top) / content.height;
  });
  expect(middle).toBeCloseTo(0.5, 1);
  await page.clock.runFor(7000);
  expect(await highlighted().count()).toBe(1);
  // Adds up to at least 20 + 7000 + 1100 = 8120 ms, just past the eight seconds; the check before
  // it stood at about 7020.
  await page.clock.runFor(1100);
  await expect.poll(shown).toBe(0);
  await page.clock.resume();

  await openSettings("wrapLines");
  await expect.poll(() => highlighted().getAttribute("aria-label")).toBe("Wrap long lines");
  // Choosing a group in the navigation clears the target, so the highlight goes at once instead of
  // running out its time.
  await page.getByRole("button", { name: "Editor", exact: true }).click();
  expect(await highlighted().count()).toBe(0);
});

test("a time limit is typed in seconds and kept in milliseconds", async () => {
  await openSettings("maxExecutionTime");
  const field = getField("Maximum execution time");
  const input = field.getByRole("textbox");
  await input.and(page.locator(":focus")).waitFor();
  // Pairs of typed seconds and stored milliseconds. The third lies above the maximum of 100
  // seconds and is held to it; the last is just short of a second, which brings up the warning
  // checked next.
  for (const [typed, stored] of [
    ["0.05", 50],
    ["100", 100_000],
    ["1000", 100_000],
    ["0.999", 999],
  ] as const) {
    await input.fill(typed);
    await input.press("Enter");
    await expect.poll(async () => (await readSettings()).maxExecutionTime).toBe(stored);
  }
  expect(await field.getByRole("status").innerText()).toBe(
    "Execution limits below 1 s can interrupt valid matches.",
  );
  // Exactly one second is no longer below the limit, so the warning disappears.
  await input.fill("1");
  await input.press("Enter");
  await field.getByRole("status").waitFor({ state: "detached" });
});

test.each([
  ["en", "1,5", 1500],
  ["en", "1.5", 1500],
  ["de", "1,5", 1500],
  ["de", "1.5", 1500],
])(
  "a number counts as it stands in its field (%s: %s), also when Escape closes the dialog",
  async (language, typed, value) => {
    await page.evaluate((language) => {
      // Set before the dialog opens, so that the field is created under this language. Comma and
      // point must both count as the decimal sign in either one.
      document.documentElement.lang = language;
    }, language);
    await openSettings("maxExecutionTime");
    const input = getField("Maximum execution time").getByRole("textbox");
    await input.click();
    await page.keyboard.press("Control+a");
    await page.keyboard.type(typed);
    // Enter is never pressed, so the typed number has to be committed by the closing itself.
    await page.keyboard.press("Escape");
    await expect.poll(readSettings).toMatchObject({ maxExecutionTime: value });
  },
);

test("a flavour brings its own flags and delimiter, and a flag ends those it excludes", async () => {
  await openSettings("defaultFlavor");
  const choose = async (field: string, option: string) => {
    await getField(field).getByRole("combobox").click();
    await page.getByRole("option", { name: option }).filter({ visible: true }).click();
  };
  await choose("Default flavor", "Python");
  expect(await readSettings()).toMatchObject({
    defaultFlavor: "python",
    defaultFlags: "gmu",
    defaultDelimiter: '"',
  });
  // Adding "a" to "gmu" removes "u", as the two exclude each other, and leaves "gma".
  await choose("Default flags", "a ASCII");
  expect(await readSettings()).toMatchObject({ defaultFlags: "gma" });
});

test("a search finds settings of all groups and leads to them", async () => {
  await openSettings();
  const search = page.getByRole("textbox", { name: "Search settings" });
  const results = page.getByRole("navigation", { name: "Settings search results" });
  const readResults = () => results.getByRole("button").allInnerTexts();

  await search.fill("line width");
  expect(await readResults()).toEqual(["Formatted regex line width (characters)"]);
  // The words need not stand together in a label: "appearance" occurs in neither of the two
  // results.
  await search.fill("appearance scheme");
  expect(await readResults()).toEqual(["Regex color scheme", "Match color scheme"]);
  // Neither this query nor "deutsch" is part of the label found, so both depend on the additional
  // search terms.
  await search.fill("font size");
  expect(await readResults()).toEqual(["Text scale"]);
  await search.fill("deutsch");
  expect(await readResults()).toEqual(["Language"]);
  await search.fill("?!");
  const announced = results.getByRole("status");
  await announced.getByText("No settings found").waitFor();
  await search.fill("font size");
  await announced.getByText("Text scale").waitFor();
  // Misspelled on purpose: the search must tolerate swapped letters and still lead to the time
  // limit.
  await search.fill("tiemout");
  // The second time it is in view already.
  for (let times = 0; times < 2; times++) {
    await results.getByRole("button", { name: "Maximum execution time" }).click();
    const control = highlighted().getByRole("textbox", { name: "Maximum execution time" });
    await control.and(page.locator(":focus")).waitFor();
  }
  await search.fill("line width");
  await search.press("Enter");
  await expect
    .poll(() => highlighted().getAttribute("aria-label"))
    .toBe("Formatted regex line width (characters)");
  // The key that leads to a control must not press it.
  for (const [query, state] of [
    ["font size", "[aria-pressed=true]"],
    ["deutsch", "[aria-expanded=false]"],
  ] as const) {
    await search.fill(query);
    await search.press("Enter");
    // Focus has to arrive with the control untouched: the segment in focus is the one already
    // chosen, and the list of languages is still closed.
    await highlighted().locator(`:focus${state}`).waitFor();
  }

  // The first Escape empties the search and is kept from the dialog; with the search empty, the
  // second one closes it.
  await search.press("Escape");
  expect(await search.inputValue()).toBe("");
  await search.press("Escape");
  await search.waitFor({ state: "detached" });
});

test("another language is spoken once the dialog has closed", async () => {
  const choose = async (language: string) => {
    await getField("Language").getByRole("combobox").click();
    await page.getByRole("option", { name: language }).click();
  };
  const close = async () => {
    await page.getByRole("button", { name: "Close" }).click();
    await page.getByRole("dialog").waitFor({ state: "detached" });
  };
  const countReloads = () => state.evaluate(({ reloads }) => reloads);
  await page.evaluate(() => {
    document.getElementById("root")!.id = "regex-app";
  });

  await openSettings("language");
  await choose("German / Deutsch");
  // Going back to the starting language before closing must count as no change.
  await choose("English");
  await close();
  await openSettings("language");
  await choose("German / Deutsch");
  // Covers two cases at once: the earlier closing with the language unchanged, and the new choice
  // while the dialog is still open. Neither may reload.
  expect(await countReloads()).toBe(0);
  await close();
  await expect.poll(countReloads).toBe(1);
  expect(await page.locator("html").getAttribute("lang")).toBe("de");
});
