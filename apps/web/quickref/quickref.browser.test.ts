/*
 * Drives the quick reference in a real browser, from the user's clicks and keys to what lands in
 * the editor's store. Each test gets a new page, into which the fixture is imported, and a handle
 * to the functions that the fixture returns. Clicks go through the page, while changes of flavour
 * and reads of the editor go through that handle.
 */
import type { JSHandle } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

type QuickrefPage = Awaited<
  ReturnType<typeof import("./quickref-page.fixture.tsx")["openQuickrefPage"]>
>;

let page: Awaited<ReturnType<typeof openModulePage>>;
let editor: JSHandle<QuickrefPage>;

beforeEach(async () => {
  page = await openModulePage();
  editor = await page.evaluateHandle(async () => {
    // The import runs inside the browser, so the path is one that the server of the page resolves;
    // the annotation below supplies the types that a path in a variable can't.
    const path = "/apps/web/quickref/quickref-page.fixture.tsx";
    const { openQuickrefPage }: typeof import("./quickref-page.fixture.tsx") = await import(path);
    return openQuickrefPage();
  });
});

const readCount = () => page.getByRole("status").textContent();
const readCategory = () => page.getByRole("combobox").textContent();

test("the panel lists what the flavor has, and keeps the category while it can", async () => {
  // Polling waits for the panel, which is fetched lazily.
  await expect.poll(readCount).toBe("25 tokens");
  await page.getByRole("combobox").click();
  await page.getByRole("option", { name: "General Tokens" }).click();
  expect(await readCount()).toBe("8 tokens");

  await editor.evaluate(({ changeFlavor }) => changeFlavor("posix_bre"));
  // "General Tokens" isn't offered here, so the panel falls back to all tokens.
  await expect.poll(readCount).toBe("59 tokens");
  expect(await readCategory()).toBe("All Tokens");
  await page.getByRole("combobox").click();
  expect(await page.getByRole("option").allTextContents()).not.toContain("General Tokens");
  // Closes the options, which were opened just to be read.
  await page.keyboard.press("Escape");

  await editor.evaluate(({ changeFlavor }) => changeFlavor("java"));
  // The choice made under the first flavour was kept all along, hence 8 again and not 59.
  await expect.poll(readCount).toBe("8 tokens");
  expect(await readCategory()).toBe("General Tokens");
});

test("a search finds an entry, whose example goes to the editor", async () => {
  await page.getByRole("button", { name: "Search reference" }).click();
  // Going through the focused element also proves that the new field took the focus.
  await page.getByRole("textbox").and(page.locator(":focus")).fill("telephone");
  await expect.poll(readCount).toBe("0 tokens");
  await page.getByRole("textbox").fill("not followed");
  await page.getByRole("button", { name: "Negative lookahead" }).click();
  await page.getByRole("button", { name: "Load example in editor" }).click();
  expect(await editor.evaluate(({ readEditor }) => readEditor())).toEqual({
    regex: "q(?!u)",
    flags: "g",
    testString: "quiz, Iraq",
  });

  // Each press closes what was opened last, and gives the focus back.
  await page.keyboard.press("Escape");
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
  expect(await page.getByRole("textbox").inputValue()).toBe("not followed");
  await page.getByRole("textbox").press("Escape");
  // With the search gone, the first category and its 25 tokens return.
  await expect.poll(readCount).toBe("25 tokens");
  const focused = page.locator(":focus");
  expect(await focused.getAttribute("aria-label")).toBe("Search reference");
});

test("another flavor closes the open entry; in Rust an example brings its flag", async () => {
  const isOpen = async () => (await page.getByRole("dialog").count()) > 0;
  await page.getByRole("button", { name: "Any single character" }).click();
  await expect.poll(isOpen).toBe(true);
  await editor.evaluate(({ changeFlavor }) => changeFlavor("rust"));
  // The sheet was opened for the earlier flavour, so the section clears it.
  await expect.poll(isOpen).toBe(false);
  await page.getByRole("button", { name: "Any single character" }).click();
  await page.getByRole("button", { name: "Load example in editor" }).click();
  // The "u" is the one that getExampleFlags adds for Rust.
  expect((await editor.evaluate(({ readEditor }) => readEditor())).flags).toBe("gu");
});
