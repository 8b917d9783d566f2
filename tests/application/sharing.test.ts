/*
 * Follows one workspace from its first save to the public library, mostly in the editor of the
 * first tab. A second tab only shows that the link opens the saved version while the first tab
 * already holds an unsaved edit. Version 2 is then saved, version 1 is opened and deleted, and
 * what remains is published, found, voted for and opened. Each part needs the state that the one
 * before it left.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";
import { addKeyring } from "../support/sign-in.ts";

test("a workspace is saved, opened by its link, published, found again and edited", async () => {
  const profile = createProfile();
  const environment = addKeyring(profile.folder);
  const application = await startApplication(profile.folder, { environment });
  const { window, shell, getEditor, errors } = application;
  const editor = await getEditor();
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  const dialog = editor.getByRole("dialog");
  const menu = async (entry: string | RegExp, item: string | RegExp) => {
    await editor.getByRole("button", { name: entry }).click();
    await editor.getByRole("menuitem", { name: item }).click();
  };

  await pattern.fill("first version");
  await window.keyboard.press("Control+s");
  await editor.getByRole("button", { name: "Save with a link" }).click();
  const link = await dialog.getByRole("textbox").first().inputValue();
  await dialog.getByRole("button", { name: "Save to account" }).click();
  await dialog.getByPlaceholder("Insert a personal title").fill("My own");
  await window.keyboard.press("Enter");
  // Comparing the whole list also shows that saving has opened no further tab.
  await expect.poll(() => shell.getByRole("tab").allInnerTexts()).toEqual(["My own"]);

  await pattern.fill("second version");
  // The page behind the link, in the system's browser, leads here.
  const { pathname } = new URL(link);
  // Encoding turns the slashes of the path into %2F, so that it stays one value of the query.
  await application.startAgain(`sievelab://open?url=${encodeURIComponent(pathname)}`);
  const selected = shell.locator("[role=tab][aria-selected=true]");
  await shell.getByRole("tab").nth(1).and(selected).waitFor();
  const opened = await getEditor();
  const openedPattern = opened.getByRole("textbox", { name: "Regular expression" });
  await expect.poll(() => openedPattern.innerText()).toBe("first version");
  // The locators made at the beginning belong to the first tab's editor, so that tab has to be in
  // front before they are used again.
  await shell.getByRole("tab").first().click();

  await menu("Save & Share", "Save with a link");
  await dialog.getByText("Update Workspace").waitFor();
  // Saving again keeps the address and raises only the number at its end: a link that ended in /1
  // now ends in /2.
  expect(await dialog.getByRole("textbox").first().inputValue()).toBe(link.replace(/1$/, "2"));
  await dialog.getByRole("button", { name: "Close" }).last().click();
  await menu(/Current Version/, "Version 1");
  await expect.poll(() => pattern.innerText()).toBe("first version");
  // No other page has come, which the keys would be for.
  await editor.getByRole("button", { name: /Current Version/ }).press("?");
  await editor.getByRole("dialog", { name: "Keyboard Shortcuts" }).waitFor();
  await window.keyboard.press("Escape");
  await menu("Manage Workspace", "Delete Workspace");
  const question = editor.getByRole("alertdialog");
  await question.getByText("My own").waitFor();
  await question.getByRole("combobox").click();
  await editor.getByRole("option", { name: "Version 1" }).click();
  // Checked before anything is deleted, because the choice decides what goes. The steps below
  // still need version 2.
  expect(await question.getByRole("combobox").innerText()).toBe("Version 1");
  await question.getByRole("button", { name: "Delete forever" }).click();
  await editor.getByText("Successfully deleted workspace").first().waitFor();
  // The editor was showing version 1, so with that gone it has to turn to the version that is
  // left.
  await expect.poll(() => pattern.innerText()).toBe("second version");
  await editor.getByRole("button", { name: /Current Version/ }).click();
  await expect.poll(() => editor.getByRole("menuitem").allInnerTexts()).toEqual(["Version 2"]);
  await window.keyboard.press("Escape");

  await editor.getByRole("button", { name: "Publish to Library" }).click();
  await dialog.getByPlaceholder("Title of workspace").fill("Sieves of all sizes");
  await dialog.getByPlaceholder("Description of workspace").fill("Finds **versions**.");
  await dialog.getByRole("button", { name: "Publish" }).click();
  await editor.getByText("Your workspace has been published").first().waitFor();
  await editor.getByRole("link", { name: "Library", exact: true }).click();
  await editor.getByRole("searchbox").fill("sieves");
  const entry = editor.getByRole("listitem").filter({ hasText: "Sieves of all sizes" });
  await entry.getByRole("button", { name: "Upvote" }).click();
  // Exact, since any text with a 1 in it would do otherwise.
  await entry.getByText("1", { exact: true }).waitFor();
  // With the search emptied, the flavour and the order by votes have to bring the entry to the top
  // by themselves. The vote given above is what the order can go by.
  await editor.getByRole("searchbox").fill("");
  await editor.getByRole("link", { name: "PCRE2 (PHP)" }).click();
  await editor.getByRole("link", { name: "Most upvotes" }).click();
  await expect
    .poll(() => editor.getByRole("main").getByRole("heading", { level: 2 }).first().innerText())
    .toBe("Sieves of all sizes");
  await editor.getByRole("link", { name: "Sieves of all sizes" }).click();
  await editor.getByRole("link", { name: "Open Workspace" }).click();
  // The workspace opens in the same frame, so the old locator finds its field, now with the
  // published version.
  await expect.poll(() => pattern.innerText()).toBe("second version");
  expect(errors).toEqual([]);
});
