/*
 * Drives the pattern editor in a real browser by keys and mouse and checks the text, the caret and
 * the list of suggestions. The tests share one page, and each opens an editor of its own there,
 * which is closed after it. The helpers work on whichever editor was opened last, so a test has to
 * call `open` first.
 */
import type { JSHandle, Page } from "playwright-core";
import { afterEach, beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";
import type { PatternEditorPage } from "./suggestions.fixture.tsx";

let page: Page & { errors: string[] };
let editor: JSHandle<PatternEditorPage>;

beforeAll(async () => {
  page = await openModulePage({ viewport: { width: 800, height: 600 } });
});

// Errors are checked after closing, so that those thrown while the editor is taken down count too.
afterEach(async () => {
  await editor.evaluate(({ close }) => close());
  expect(page.errors).toEqual([]);
});

/** "¦" in the pattern is the cursor. */
async function open(marked: string) {
  // The callback runs in the browser and can't see variables of the test, so the pattern is passed
  // as an argument. The handle keeps the editor object in the page for later calls.
  editor = await page.evaluateHandle(async (pattern) => {
    const { openPatternEditor } = await import(
      "/apps/web/editor/suggestions/suggestions.fixture.tsx"
    );
    return openPatternEditor(pattern);
  }, marked);
}

const read = () => editor.evaluate((each) => each.read());
/**
 * Chains the presses, so that each key is sent only when the one before it is done.
 */
const press = (...keys: string[]) =>
  keys.reduce((done, key) => done.then(() => page.keyboard.press(key)), Promise.resolve());
const list = () => page.getByRole("listbox", { name: "Regex suggestions" });
const row = (name: string) => page.getByRole("option", { name });
const getSelected = () => page.locator("[role=option][aria-selected=true]").textContent();

test("a named group is written from its first characters on, key by key and back", async () => {
  await open("¦");
  await page.keyboard.type("(?<");
  expect(await getSelected()).toBe("(?<[name]>)Named Capturing Group");
  await press("Enter");
  expect(await read()).toBe("(?<¦>)");
  // The content shows the name of the empty slot, which is no part of the pattern read above.
  expect(await page.textContent(".cm-content")).toBe("(?<name>)");
  await page.keyboard.type("n>");
  expect(await read()).toBe("(?<n>¦)");
  expect(await list().isVisible()).toBe(false);
  await page.keyboard.type("a");
  // The steps taken back are the "a", the "n" and the written form, which leaves the three
  // characters typed at first. The ">" only moved the caret past the one in place, so it has no
  // step.
  for (const text of ["(?<n>¦)", "(?<¦>)", "(?<¦"]) {
    await press("Control+z");
    expect(await read()).toBe(text);
  }
  // Who takes something back is not about to write what it uncovers.
  expect(await list().isVisible()).toBe(false);
});

test("groups are written into each other, with every bracket typed or not", async () => {
  await open("¦");
  await page.keyboard.type("(?");
  await press("Enter");
  await page.keyboard.type("a(?");
  expect(await getSelected()).toBe("(?:)Group");
  await press("Enter");
  // The typed brackets pass over those that stand there already: the text ends with two of them,
  // not four.
  await page.keyboard.type("b))c");
  expect(await read()).toBe("(?:a(?:b))c¦");
});

test("the list is opened, gone through and closed by keys", async () => {
  await open("a¦");
  await press("Control+Space");
  expect(await getSelected()).toContain("*");
  // Two rows down and one up from "*" end on the second row, "+".
  await press("ArrowDown", "ArrowDown", "ArrowUp");
  expect(await getSelected()).toContain("+");
  const selected = page.locator("[aria-selected=true]");
  // The focus stays in the editor, so this attribute has to name the selected row for assistive
  // technology.
  const active = await page.getAttribute(".cm-content", "aria-activedescendant");
  expect(await selected.getAttribute("id")).toBe(active);
  await press("Escape");
  expect(await list().isVisible()).toBe(false);
  await press("Control+Space", "ArrowUp");
  // The last row comes after those in view.
  await selected.waitFor();
  // Going down from the last row leads round to the first, so Enter writes "*".
  await press("ArrowDown", "Enter");
  expect(await read()).toBe("a*¦");
  expect(await list().isVisible()).toBe(false);
});

test("the search narrows the list down and chooses from what is left", async () => {
  await open("a¦");
  await press("Control+Space", "Control+Space");
  const search = page.getByRole("textbox", { name: "Search suggestions" });
  // The keys go to whatever has the focus; typed too early, the words would land in the pattern.
  await expect.poll(() => search.evaluate((input) => input === document.activeElement)).toBe(true);
  await page.keyboard.type("negative look");
  expect(await getSelected()).toBe("(?!)Negative Lookahead");
  // The four moves cancel each other out, so the same row is chosen however many are left.
  await press("ArrowDown", "ArrowUp", "ArrowUp", "ArrowDown");
  await press("Enter");
  expect(await read()).toBe("a(?!¦)");
  await page.keyboard.type("b");
  expect(await read()).toBe("a(?!b¦)");

  await press("Control+Space", "Control+Space");
  await search.fill("nothing like that");
  expect(await list().textContent()).toBe("No matching suggestions");
  // The first Escape closes just the search and leaves the list open.
  await press("Escape");
  await search.waitFor({ state: "detached" });
  expect(await list().isVisible()).toBe(true);
});

test("a row is chosen by mouse, and the editor keeps the focus", async () => {
  await open("¦");
  await press("Control+Space");
  await row("\\d Any digit").hover();
  expect(await getSelected()).toBe("\\dAny digit");
  await row("\\d Any digit").click();
  // Typing without a click into the editor shows that the mouse did not take the focus away.
  await page.keyboard.type("x");
  expect(await read()).toBe("\\dx¦");
  await press("Control+Space");
  await page.getByRole("button", { name: "Elsewhere" }).click();
  await list().waitFor({ state: "detached" });
});

test("flags are put together in the slot until it is left", async () => {
  await open("(?¦)");
  await press("Control+Space");
  await row("i Insensitive").click();
  // The list is not opened again between the clicks: choosing a flag has to keep it open.
  await row("m Multiline").click();
  expect(await read()).toBe("(?im¦)");
  await row("- Disable flags").click();
  await row("s Single line").click();
  expect(await read()).toBe("(?im-s¦)");
  await press("Escape");
  expect(await list().isVisible()).toBe(false);
  // With the list closed, Enter belongs to the editor again and breaks the line instead of
  // choosing a row.
  await press("Enter");
  expect(await read()).toBe("(?im-s\n¦)");
});

test("who asks where nothing fits is told so until the next key", async () => {
  await open("(?#a¦)");
  await page.keyboard.type("b");
  expect(await list().isVisible()).toBe(false);
  await press("Control+Space");
  expect(await list().textContent()).toBe("No suggestions are available here");
  await page.keyboard.type("c");
  expect(await list().isVisible()).toBe(false);
});

test("who types on without choosing anything gets just what was typed", async () => {
  await open("¦");
  // Many of these characters open, close or continue a form, so a bracket added or swallowed on
  // the way would show in the result.
  const pattern =
    "^(?<year>\\d{4,})-(?:0[1-9]|[^a\\]])+?\\p{sc=Greek}(?i-m:x)[[:alpha:]-]{2}\\Q.(\\E(?#a)\\k<year>$";
  await page.keyboard.type(pattern);
  expect(await read()).toBe(`${pattern}¦`);
});
