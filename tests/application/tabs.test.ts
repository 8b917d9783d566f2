import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("tabs are opened, renamed and closed, and come back with the next start", async () => {
  const profile = createProfile();
  const first = await startApplication(profile.folder);
  const tabs = first.shell.getByRole("tab");
  const countTabs = () => tabs.count();

  await first.shell.getByRole("button", { name: "New tab" }).click();
  await expect.poll(countTabs).toBe(2);
  await tabs.nth(1).and(first.shell.locator("[aria-selected=true]")).waitFor();
  const editor = await first.getEditor();
  await editor.getByRole("textbox", { name: "Regular expression" }).fill("a+");
  await tabs.nth(1).dblclick();
  await first.shell.getByRole("textbox", { name: "Rename Match" }).fill("Letters");
  await first.shell.getByRole("button", { name: "Save" }).click();
  await first.shell.getByRole("tab", { name: "Letters" }).waitFor();

  // The empty tab closes at once, the other one asks first.
  await tabs.first().click({ button: "middle" });
  await expect.poll(countTabs).toBe(1);
  await tabs.first().click({ button: "middle" });
  const question = first.shell.getByRole("alertdialog", { name: "Close tab" });
  await question.getByRole("button", { name: "Cancel" }).click();
  await question.waitFor({ state: "detached" });
  await first.quit();

  const second = await startApplication(profile.folder);
  expect(await second.shell.getByRole("tab").allInnerTexts()).toEqual(["Letters"]);
  const restored = await second.getEditor();
  expect(await restored.getByRole("textbox").first().innerText()).toBe("a+");
  await second.shell.getByRole("tab").first().click({ button: "middle" });
  await second.shell.getByRole("button", { name: "Close tab" }).click();
  // The window is never without a tab.
  await second.shell.getByRole("tab", { name: "Match" }).waitFor();
  // The menu of a tab knows those that came after it.
  await second.shell.getByRole("button", { name: "New tab" }).click();
  await expect.poll(() => second.shell.getByRole("tab").count()).toBe(2);
  await second.getEditor();
  await second.shell.getByRole("tab").first().click({ button: "right" });
  await second.shell.getByRole("menuitem", { name: "Close tabs to the right" }).click();
  await expect.poll(() => second.shell.getByRole("tab").count()).toBe(1);
  expect([...first.errors, ...second.errors]).toEqual([]);
});
