/*
 * Presses keys in a browser page that has a text field, a link and a dialog, and compares which
 * handlers ran, and whether for the page or the dialog. The steps build on each other: focus,
 * caret and typed text carry over from one to the next.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

test("keys run the shortcuts of what is in front", async () => {
  const page = await openModulePage();
  const opened = await page.evaluateHandle(async () => {
    const { openPageWithDialog } = await import("/apps/web/shortcuts/page-with-dialog.fixture.tsx");
    return openPageWithDialog();
  });
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
    return opened.evaluate(({ takeRan }) => takeRan());
  };
  const isModalLayerOpen = () => opened.evaluate(({ isModalLayerOpen }) => isModalLayerOpen());
  const text = page.getByLabel("Text");
  const dialog = page.getByRole("dialog");
  await text.waitFor();

  expect(await press("ArrowLeft", "Shift+ArrowLeft", "F2")).toEqual(["leftArrow page"]);
  await text.focus();
  // `leftArrow` lacks `overrideInput`, so in the field the arrow just moves the caret;
  // `formatRegex` and `escape` have it.
  expect(await press("a", "ArrowLeft", "Shift+Alt+F", "Escape")).toEqual([
    "formatRegex page",
    "escape page",
  ]);
  expect(await text.inputValue()).toBe("a");
  await page.getByRole("button", { name: "Copy" }).focus();
  expect(await press("Shift+Alt+F")).toEqual(["formatRegex page"]);

  // With Ctrl, Enter opens a link in another tab.
  const link = page.getByRole("link");
  // Keeps the page from being left when Enter clicks the link.
  await link.evaluate((element) => element.addEventListener("click", (e) => e.preventDefault()));
  await link.focus();
  expect(await press("Control+Enter")).toEqual([]);

  await text.focus();
  expect(await press("Control+Enter")).toEqual(["runTextPipeline page"]);
  await press("Control+Shift+Comma");
  await dialog.waitFor();
  expect(await isModalLayerOpen()).toBe(true);
  expect(await press("ArrowLeft", "Shift+Alt+F", "F2")).toEqual(["renameTab dialog"]);
  // What follows at once is for the page again.
  expect(await press("Escape", "b", "Shift+Alt+F")).toEqual(["formatRegex page"]);
  // The earlier ArrowLeft put the caret before "a", and the focus is back in the field once the
  // dialog closes, so "b" lands in front.
  expect(await text.inputValue()).toBe("ba");
  expect(await dialog.count()).toBe(0);
  expect(await isModalLayerOpen()).toBe(false);

  const keycap = page.getByText("Esc");
  expect(await keycap.count()).toBe(1);
  await opened.evaluate(({ disableShortcuts }) => disableShortcuts());
  // Waits until the setting has reached the components; keys pressed sooner could still run
  // shortcuts.
  await keycap.waitFor({ state: "detached" });
  expect(await press("Escape", "F2")).toEqual([]);
  expect(page.errors).toEqual([]);
});
