/*
 * Checks the frame of the application in a real browser: docking, drawers, resizing, reordering,
 * failures and menus. `openFrame` draws the fixture page at a given width and returns locators and
 * helpers, through which each test acts as a user would and then compares what is on screen with
 * the view in the store. The tests share one browser page, so whatever outlives a navigation, such
 * as the offline mode or a paused clock, has to be put back by the test that changed it.
 */
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";
import type { DetailsSection } from "../store/index.ts";

interface Options {
  width: number;
  visibleSections?: DetailsSection[];
  fullscreenLayerOpen?: boolean;
}

// One page for all tests, which then has the sources at hand.
let page: Awaited<ReturnType<typeof openModulePage>>;
beforeAll(async () => {
  page = await openModulePage({ reducedMotion: "reduce" });
});

/**
 * Loading the blank page first gives each test a new document, and with it a new store, on the
 * same origin that the imports below are resolved against. The size is set before anything is
 * drawn, so the frame starts out in the layout under test. `width` stays here, while the other
 * options are sent into the page.
 */
async function openFrame({ width, ...options }: Options) {
  await page.goto(new URL("/blank", page.url()).href);
  await page.setViewportSize({ width, height: 800 });
  // The store lives in the browser, so the test holds a handle to it and reaches it through
  // `evaluate`.
  const store = await page.evaluateHandle(async (options) => {
    const { openFramePage } = await import("/apps/web/frame/frame-page.fixture.tsx");
    return openFramePage(options);
  }, options);
  await page.getByRole("main").waitFor();

  /** Toggles a side as the native menus do. */
  const toggle = (side: "Left" | "Right") =>
    page.evaluate(async (name) => {
      const { runCommand } = await import("/apps/web/shortcuts/index.ts");
      runCommand(name);
    }, `toggle${side}Sidebar` as const);
  const getView = () => store.evaluate((store) => store.getState().view);
  // Gives the latest report of the panels, not a history of them.
  const getPanels = () => page.evaluate(() => Reflect.get(window, "panels"));
  const navigation = page.getByRole("complementary", { name: "Navigation panel" });
  const details = page.getByRole("complementary", { name: "Details panel" });
  const rail = page.getByRole("group", { name: "Details sections" });
  const handle = (name: string) => page.getByRole("separator", { name });

  // Takes hold of the handle at its centre and moves by an offset, not to a position: [50, 0] is
  // 50 pixels to the right. The steps in between make the page see a movement instead of one jump.
  async function drag(name: string, [x, y]: [number, number]) {
    const box = await handle(name).boundingBox();
    const [startX, startY] = [box!.x + box!.width / 2, box!.y + box!.height / 2];
    await page.mouse.move(startX, startY);
    await page.mouse.down();
    await page.mouse.move(startX + x, startY + y, { steps: 5 });
    await page.mouse.up();
  }
  return { store, toggle, getView, getPanels, navigation, details, rail, handle, drag };
}

type Frame = Awaited<ReturnType<typeof openFrame>>;

async function getWidth(panel: Frame["details"]): Promise<number> {
  return Math.round((await panel.boundingBox())!.width);
}

// The widths come in pairs one pixel apart, on both sides of a limit. At 923 the navigation loses
// its place first, while the details hold out down to 704.
test("each side is docked as long as there is room for it", async () => {
  const { navigation, details } = await openFrame({ width: 924 });
  const isDocked = async (width: number) => {
    await page.setViewportSize({ width, height: 800 });
    // The page hears of its size with the next frame.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    return [await navigation.isVisible(), await details.isVisible()];
  };
  expect(await isDocked(924)).toEqual([true, true]);
  expect(await isDocked(923)).toEqual([false, true]);
  expect(await isDocked(704)).toEqual([false, true]);
  expect(await isDocked(703)).toEqual([false, false]);

  await page.setViewportSize({ width: 924, height: 800 });
  // With all its sections minimised the details panel shrinks to its rail, and the navigation then
  // stays docked down to 604 instead of 924.
  for (const section of ["Explanation", "Match Information", "Quick Reference"]) {
    await page.getByRole("button", { name: `Minimize ${section}` }).click();
  }
  expect(await details.getAttribute("data-details-rail")).toBe("collapsed");
  expect((await isDocked(604))[0]).toBe(true);
  expect((await isDocked(603))[0]).toBe(false);

  await page.setViewportSize({ width: 924, height: 800 });
  await page.getByRole("link", { name: "Library" }).click();
  await details.waitFor({ state: "hidden" });
  // The library has no details at all, so the limit falls by another 48 pixels, from 604 to 556.
  expect(await isDocked(556)).toEqual([true, false]);
  expect(await isDocked(555)).toEqual([false, false]);
  expect(page.errors).toEqual([]);
});

test("the navigation drawer belongs to the place where it was opened", async () => {
  // By the limits tested above, a width of 800 has room for the details but not for the
  // navigation. A docked side that cannot be toggled is reported with `rightOpen` as null, a
  // closed drawer with false.
  const { toggle, getPanels, navigation } = await openFrame({ width: 800 });
  expect(await getPanels()).toEqual({
    leftOpen: false,
    rightOpen: null,
    canToggleLeft: true,
    canToggleRight: false,
  });
  await toggle("Left");
  await navigation.waitFor();
  expect(await getPanels()).toMatchObject({ leftOpen: true, canToggleLeft: true });
  await page.keyboard.press("Escape");
  await navigation.waitFor({ state: "detached" });

  await toggle("Left");
  // Following a link closes the drawer without a further toggle.
  await navigation.getByRole("link", { name: "Substitution" }).click();
  await navigation.waitFor({ state: "detached" });

  // The window grows while the drawer is open. The separator shows that the panel is now docked,
  // so the next toggle hides the docked panel, and the drawer must not come back when the window
  // is narrow again.
  await toggle("Left");
  await navigation.waitFor();
  await page.setViewportSize({ width: 1000, height: 800 });
  await page.getByRole("separator", { name: "Resize navigation panel" }).waitFor();
  await toggle("Left");
  await navigation.waitFor({ state: "detached" });
  expect(await page.getByRole("navigation", { name: "Application navigation" }).count()).toBe(1);
  await page.setViewportSize({ width: 800, height: 800 });
  expect(await navigation.count()).toBe(0);
});

test("the details drawer shows one section, and rests with what it showed", async () => {
  // At 700, below the limit of 704, the details are a drawer too.
  const { toggle, getPanels, getView } = await openFrame({ width: 700 });
  const drawer = page.getByRole("dialog", { name: "Details panel" });
  await toggle("Right");
  await drawer.getByText("Explained").waitFor();
  expect(await getPanels()).toMatchObject({ rightOpen: true, canToggleLeft: false });
  await drawer.getByRole("button", { name: "Explanation" }).click();
  await page.getByRole("menuitemradio", { name: "Quick Reference" }).click();
  await drawer.getByText("Tokens").waitFor();
  expect(await drawer.getByText("Explained").count()).toBe(0);
  // However much it holds, it leaves free what leads to another one.
  await drawer.getByText("Tokens").evaluate((text) => {
    text.style.minHeight = "2000px";
  });
  // A trial click runs the checks for a click without clicking, so it fails if the tall content
  // covers the button or pushes it out of reach.
  await drawer.getByRole("button", { name: "Quick Reference" }).click({ trial: true });
  await toggle("Right");
  await drawer.waitFor({ state: "detached" });
  // The choice made in the drawer outlasts its closing, but leaves the set of visible sections
  // alone: all three are still there for a wider window.
  const { activeSubsection, visibleSections } = (await getView()).rightSidebar;
  expect([activeSubsection, visibleSections.length]).toEqual(["quickref", 3]);
  expect(page.errors).toEqual([]);
});

test("a layer over the whole page keeps its sides as they are", async () => {
  const { toggle, getPanels, navigation } = await openFrame({
    width: 1000,
    fullscreenLayerOpen: true,
  });
  // At 1000 the navigation is docked and open, and would be free to toggle without the layer. The
  // command has to be ignored, not put off.
  expect(await getPanels()).toMatchObject({ leftOpen: true, canToggleLeft: false });
  await toggle("Left");
  expect(await navigation.isVisible()).toBe(true);
});

test("sections are minimised into the rail and dragged into another order", async () => {
  const { details, rail, getView } = await openFrame({ width: 1200 });
  const getSections = () => details.getByRole("heading").allInnerTexts();
  const minimize = page.getByRole("button", { name: "Minimize Match Information" });
  // Minimising removes the button that has the focus. The focus has to pass to the section's
  // button in the rail, where the second Enter opens the section again without any other key.
  await minimize.focus();
  await page.keyboard.press("Enter");
  const button = rail.getByRole("button", { name: "Match Information" });
  expect(await button.evaluate((element) => element === document.activeElement)).toBe(true);
  expect(await getSections()).toEqual(["Explanation", "Quick Reference"]);
  await page.keyboard.press("Enter");
  expect(await getSections()).toEqual(["Explanation", "Match Information", "Quick Reference"]);

  const grip = page.getByRole("button", { name: "Reorder Explanation" });
  const target = page.getByRole("region", { name: "Quick Reference" });
  // Both places are measured before the drag, because the sections change places while it goes on.
  const [from, to] = [await grip.boundingBox(), await target.boundingBox()];
  await page.mouse.move(from!.x + 10, from!.y + 10);
  await page.mouse.down();
  await page.mouse.move(to!.x + 50, to!.y + 50, { steps: 10 });
  const shownOrder = ["Match Information", "Quick Reference", "Explanation"];
  // The new order shows before the button is released, and the release must not undo it.
  await expect.poll(getSections).toEqual(shownOrder);
  await page.mouse.up();
  expect(await getSections()).toEqual(shownOrder);
  // Compares the places of two keys in the stored order, so it holds whatever other sections that
  // order contains.
  const { sectionOrder } = (await getView()).rightSidebar;
  expect(sectionOrder.indexOf("explanation")).toBeGreaterThan(sectionOrder.indexOf("quickref"));

  // The explanation is last now, so ArrowDown has nowhere to take it and the order stays. Two
  // presses of ArrowUp bring it from third to first place, and the grip has to keep the focus in
  // between for the second one to arrive.
  await grip.focus();
  await page.keyboard.press("ArrowDown");
  expect(await getSections()).toEqual(shownOrder);
  await page.keyboard.press("ArrowUp");
  await page.keyboard.press("ArrowUp");
  expect(await getSections()).toEqual(["Explanation", "Match Information", "Quick Reference"]);
  expect(await grip.evaluate((element) => element === document.activeElement)).toBe(true);
});

test("a panel that breaks leaves the others alone, and a section returns with the next pattern", async () => {
  const { store } = await openFrame({ width: 1200 });
  const write = (regex: string) =>
    store.evaluate(async (store, regex) => {
      const { regexStringChanged } = await import("/apps/web/store/index.ts");
      store.dispatch(regexStringChanged(regex));
    }, regex);
  const section = page.getByRole("region", { name: "Explanation" });
  // This breaks the explanation but not the quick reference beside it. With the next pattern
  // `SectionBody` gives its boundary a new key, so the section comes back unasked.
  await write("(");
  await section.getByRole("alert").waitFor();
  await page.getByText("Tokens").waitFor();
  await write("()");
  await section.getByText("Explained: ()").waitFor();

  // A panel of the column does not come back by itself: it waits for "Try again". The pattern is
  // mended before the click, since `Output` would throw again on "[".
  await write("[");
  const retry = page.getByRole("button", { name: "Try again" });
  await retry.waitFor();
  await page.getByRole("textbox", { name: "Test Strings" }).fill("still in use");
  await write("[]");
  await retry.click();
  await page.getByText("Output", { exact: true }).waitFor();
});

test("dragging the navigation panel leaves the details as wide as they were", async () => {
  const { navigation, details, getView, drag, handle } = await openFrame({ width: 1400 });
  const before = await getWidth(details);
  // The panel starts at its default of 240, so 50 to the right makes 290. The store must get the
  // same width, and the width of the details stays as it was.
  await drag("Resize navigation panel", [50, 0]);
  expect([await getWidth(navigation), await getWidth(details)]).toEqual([290, before]);
  const { leftSidebar, rightSidebar } = await getView();
  expect([leftSidebar.width, Math.round(rightSidebar.width!)]).toEqual([290, before]);

  // A pull of 400 to the left stops at the minimum of 180. End goes to the maximum of 320, and
  // Enter returns to the default of 240.
  await drag("Resize navigation panel", [-400, 0]);
  expect(await getWidth(navigation)).toBe(180);
  await handle("Resize navigation panel").focus();
  await page.keyboard.press("End");
  expect(await getWidth(navigation)).toBe(320);
  await page.keyboard.press("Enter");
  expect([await getWidth(navigation), (await getView()).leftSidebar.width]).toEqual([240, 240]);
});

test("the details take room from the navigation panel, but not all of the page's", async () => {
  const { navigation, details, getView, drag, handle } = await openFrame({ width: 1100 });
  // The pull is far longer than the window allows. The navigation yields down to its minimum of
  // 180, the main part keeps 320, and the details get what is left. Both new widths are stored.
  await drag("Resize details panel", [-1000, 0]);
  expect([await getWidth(navigation), await getWidth(page.getByRole("main"))]).toEqual([180, 320]);
  const widest = await getWidth(details);
  expect(await getView()).toMatchObject({
    leftSidebar: { width: 180 },
    rightSidebar: { width: widest },
  });
  await drag("Resize details panel", [1000, 0]);
  expect(await getWidth(details)).toBe(200);
  // A double click clears the stored width, and null means a share of the room. That share is 40
  // percent here and 50 percent at 1536, taken from the element around the panel and not from the
  // window.
  await handle("Resize details panel").dblclick();
  expect((await getView()).rightSidebar.width).toBe(null);
  const content = await details.evaluate(({ parentElement }) => parentElement!.clientWidth);
  expect(await getWidth(details)).toBe(Math.round(0.4 * content));
  await page.setViewportSize({ width: 1536, height: 800 });
  const wideContent = await details.evaluate(({ parentElement }) => parentElement!.clientWidth);
  expect(await getWidth(details)).toBe(Math.round(0.5 * wideContent));
});

test("panels of a column share its height anew, and the first one fits its content", async () => {
  const { drag, getView, handle } = await openFrame({ width: 1200 });
  const getHeights = () =>
    page
      .locator("main [data-panel-key]")
      .evaluateAll((panels) => panels.map((panel) => Math.round(panel.clientHeight)));
  // The column is 792 high and has two gaps of 12, which leaves 768 for the panels. The first fits
  // its content of 90, and the other two get (768 - 90) / 2 = 339 each.
  const total = 792 - 2 * 12;
  const half = (total - 90) / 2;
  expect(await getHeights()).toEqual([90, half, half]);

  // The two panels beside the handle trade 60 pixels, 90 to 150 and 339 to 279, and the third is
  // untouched. The store keeps a share of the whole column with its gaps, hence 150 / 792.
  await drag("Resize Regular Expression and Test Strings", [0, 60]);
  expect(await getHeights()).toEqual([150, half - 60, half]);
  expect((await getView()).panelSizes.editor.regex).toBeCloseTo(150 / 792);
  // The output stops at 200 however far the pull goes, so the test strings get 768 - 150 - 200 =
  // 418.
  await drag("Resize Test Strings and Output", [0, 500]);
  expect(await getHeights()).toEqual([150, total - 150 - 200, 200]);

  // Resetting this handle divides what the first panel leaves, 618, into 309 and 309. Resetting
  // the other one removes the stored size of the first panel, which then fits its content again.
  await handle("Resize Test Strings and Output").dblclick();
  expect(await getHeights()).toEqual([150, (total - 150) / 2, (total - 150) / 2]);
  await handle("Resize Regular Expression and Test Strings").dblclick();
  expect(await getHeights()).toEqual([90, half, half]);
  expect((await getView()).panelSizes.editor).not.toHaveProperty("regex");

  // In a low window they stay readable, and one scrolls to the last.
  await page.setViewportSize({ width: 1200, height: 300 });
  expect((await getHeights()).slice(1)).toEqual([168, 168]);
  const output = page.locator("main [data-panel-key=output]");
  await output.scrollIntoViewIfNeeded();
  const { y, height } = (await output.boundingBox())!;
  expect(y + height).toBeLessThanOrEqual(300);
});

test("the store hears of a drag when it pauses, not at every movement", async () => {
  const { store, getView, handle } = await openFrame({ width: 1200 });
  // Counts changes of the view by identity, so actions that leave the view alone do not count. The
  // counter lives in the page and is read through its handle.
  const changes = await store.evaluateHandle((store) => {
    const counted = { changes: 0, view: store.getState().view };
    store.subscribe(() => {
      const { view } = store.getState();
      if (view !== counted.view) counted.changes++;
      counted.view = view;
    });
    return counted;
  });
  // With the clock stopped no timer can fire during the drag, however slow the machine is. The
  // time to pause at lies a second ahead because the clock can jump forwards but not back.
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 1000);
  const box = await handle("Resize Test Strings and Output").boundingBox();
  await page.mouse.move(box!.x + 50, box!.y + 4);
  await page.mouse.down();
  // Twenty steps of 2 pixels, none of which may reach the store. After 200 milliseconds of rest
  // they arrive as a single change, with the mouse button still down.
  await page.mouse.move(box!.x + 50, box!.y + 44, { steps: 20 });
  expect(await changes.evaluate(({ changes }) => changes)).toBe(0);
  await page.clock.runFor(200);
  expect(await changes.evaluate(({ changes }) => changes)).toBe(1);
  const { input = 1, output = 1 } = (await getView()).panelSizes.editor;
  expect(input).toBeGreaterThan(output);
  // The clock belongs to the browser context that later tests use as well, so it has to run again.
  await page.clock.resume();
  await page.mouse.up();
});

test("the page says when the computer is offline", async () => {
  const { navigation } = await openFrame({ width: 1200 });
  const notice = navigation.getByText("No Internet Connection");
  expect(await notice.count()).toBe(0);
  // The page must be loaded before this, and the context has to go online again, or the next test
  // could not open its page.
  await page.context().setOffline(true);
  await notice.waitFor();
  await page.context().setOffline(false);
  await notice.waitFor({ state: "detached" });
});

test("the help menu tells of news, and leads nowhere that does not exist yet", async () => {
  await openFrame({ width: 1200 });
  const help = page.getByRole("button", { name: "Help" });
  expect(await help.getAttribute("aria-description")).toBe("Unread release notes");
  await help.focus();
  await page.keyboard.press("Enter");
  expect(await page.getByRole("menuitem").allInnerTexts()).toEqual([
    "What's New",
    "Licenses and attribution",
    expect.stringContaining("Keyboard Shortcuts"),
  ]);
  // The handles between the panels are separators too, so only those inside a menu are counted.
  expect(await page.getByRole("separator").and(page.locator("[role=menu] *")).count()).toBe(1);
});

test("the account menu is named after the user", async () => {
  const { store } = await openFrame({ width: 1200 });
  // Starts from the signed-out user and changes what the test needs. Before that the button is
  // called "Account"; then the email names it, until there is an account name, which goes first.
  const signIn = (accountName: string | null, email: string | null) =>
    store.evaluate(
      async (store, names) => {
        const { SIGNED_OUT_USER, sessionUpdated } = await import("/apps/web/store/index.ts");
        const user = { ...SIGNED_OUT_USER, ...names, signedIn: true, avatarLabel: "AB" };
        store.dispatch(sessionUpdated({ user, allowAnonymousAssistantUsage: false }));
      },
      { accountName, email },
    );
  await page.getByRole("button", { name: "Account" }).waitFor();
  await signIn(null, "ada@example.com");
  await page.getByRole("button", { name: "ada@example.com" }).waitFor();
  await signIn("ada", "ada@example.com");
  // Without `exact`, "ada" would also match the button while it is still named after the email.
  const account = page.getByRole("button", { name: "ada", exact: true });
  expect(await account.innerText()).toBe("AB");
  await account.click();
  expect(await page.getByRole("menuitem").allInnerTexts()).toEqual([
    "My Workspaces",
    expect.stringContaining("Settings"),
    "Sign out",
  ]);
  expect(page.errors).toEqual([]);
});

test("a tool opens from its entry and by its keys, or says what it lacks", async () => {
  const { navigation, toggle } = await openFrame({ width: 1440 });
  const dialog = page.getByRole("dialog", { name: "Diagram" });
  await navigation.getByRole("button", { name: "Diagram" }).click();
  // The text contains the subject from `popupProps`, which shows that the props reach the popup.
  await dialog.getByText("Diagram of the pattern").waitFor();
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });

  // The keys work also while the entries are hidden.
  await toggle("Left");
  await navigation.waitFor({ state: "detached" });
  await page.keyboard.press("Shift+Alt+D");
  await dialog.waitFor();
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
  // This tool cannot open yet, so its keys have to bring up the notice instead of a dialog.
  await page.keyboard.press("Shift+Alt+F");
  await page.getByText("Please insert a regular expression in order to use this feature").waitFor();
});
