/*
 * Drives the started application through a sign-out made in its second tab, and checks what
 * becomes of both pages. The first tab gets a typed pattern, the second goes to the workspaces of
 * the account. Signing out has to remove the second page and put an editor in its place, while the
 * first tab still holds its text.
 */
import { userInfo } from "node:os";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";
import { addKeyring } from "../support/sign-in.ts";

test("whoever signs out keeps their tabs, and leaves the pages of the account", async () => {
  const profile = createProfile();
  const environment = addKeyring(profile.folder);
  const { window, shell, getEditor, errors } = await startApplication(profile.folder, {
    environment,
  });
  const first = await getEditor();
  await first.getByRole("textbox", { name: "Regular expression" }).fill("unsaved");
  // Signing in gives up the analysis while it is on its way.
  await first.getByRole("button", { name: "ReDoS: Safe" }).waitFor();
  await window.keyboard.press("Control+t");
  await expect.poll(() => shell.getByRole("tab").count()).toBe(2);
  // The tab can be listed before its page is in view, so getEditor is polled until it answers with
  // another frame than the first.
  await expect.poll(async () => (await getEditor()) !== first).toBe(true);

  const second = await getEditor();
  // It asks for the account first.
  await second.getByRole("link", { name: "My workspaces" }).click();
  await second.getByText("You have not created any workspaces yet.").waitFor();
  await second.getByRole("button", { name: userInfo().username }).click();
  await second.getByRole("menuitem", { name: "Sign out" }).click();
  await shell.getByRole("button", { name: "Sign out" }).click();
  await expect.poll(() => second.isDetached()).toBe(true);

  // The editor is looked up anew on each poll, because the sign-out and the click on the first tab
  // both change which frame is in view.
  const readPattern = async () =>
    (await getEditor()).getByRole("textbox", { name: "Regular expression" }).innerText();
  await expect.poll(readPattern).toContain("Insert your");
  await (await getEditor()).getByRole("button", { name: "Account" }).waitFor();
  await shell.getByRole("tab").first().click();
  await expect.poll(readPattern).toBe("unsaved");
  expect(errors).toEqual([]);
});
