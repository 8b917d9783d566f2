/*
 * Sets a large text size in a second tab and waits for it in that editor, in the first tab's
 * editor and in the shell. After an orderly quit, a new start must show it again.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("a setting changed in one tab holds in all of them, and after a restart", async () => {
  const profile = createProfile();
  const first = await startApplication(profile.folder);
  const editor = await first.getEditor();
  const tabs = first.shell.getByRole("tab");
  await first.shell.getByRole("button", { name: "New tab" }).click();
  await tabs.nth(1).and(first.shell.locator("[aria-selected=true]")).waitFor();
  const second = await first.getEditor();
  // Were both the same frame, the loop below would check one page twice.
  expect(second).not.toBe(editor);

  await second.getByRole("textbox", { name: "Regular expression" }).press("Control+Shift+Comma");
  await second.getByRole("button", { name: "Large" }).click();
  for (const page of [second, editor, first.shell]) {
    // By default this would wait for a visible element, which a page in a background tab need not
    // have.
    await page.locator("html[data-text-size=large]").waitFor({ state: "attached" });
  }
  await first.quit();

  const restarted = await startApplication(profile.folder);
  for (const page of [restarted.shell, await restarted.getEditor()]) {
    await page.locator("html[data-text-size=large]").waitFor({ state: "attached" });
  }
  expect([...first.errors, ...restarted.errors]).toEqual([]);
});
