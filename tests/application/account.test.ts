import type { Frame } from "playwright-core";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";
import { addKeyring, signIn } from "../support/sign-in.ts";

/** Asks the backend as the pages do. */
const ask = (editor: Frame, method: string, path: string, data: object) =>
  editor.evaluate(async ([method, path, body]) => (await fetch(path, { method, body })).json(), [
    method,
    path,
    JSON.stringify(data),
  ] as const);

test("a workspace saved without an account is opened by its link and taken into one", async () => {
  const { folder } = createProfile();
  const { shell, getEditor, startAgain, errors } = await startApplication(folder, {
    environment: addKeyring(folder),
  });
  const first = await getEditor();
  await first.getByRole("textbox", { name: "Regular expression" }).fill("unsaved");

  const saved = await ask(first, "POST", "/api/workspace", {
    permalinkFragment: null,
    ...{ editorMode: "match", regex: "from the link", flags: "g", delimiter: "/" },
    ...{ flavor: "pcre2", testStrings: [], unitTests: [], substitution: "", extraction: "" },
  });
  const { permalinkFragment, permalinkDeleteCode: deleteCode } = saved;
  await startAgain(`sievelab://open?url=%2Fr%2F${permalinkFragment}%2F1`);
  await expect.poll(() => shell.getByRole("tab").count(), { timeout: 20_000 }).toBe(2);
  await shell.getByRole("tab").nth(1).and(shell.locator("[aria-selected=true]")).waitFor();
  const readPattern = async () =>
    (await getEditor()).getByRole("textbox", { name: "Regular expression" }).innerText();
  await expect.poll(readPattern, { timeout: 20_000 }).toBe("from the link");

  const opened = await getEditor();
  const account = await signIn(opened);
  const claim = [{ action: "add", permalinkFragment, deleteCode }];
  expect(await ask(opened, "POST", "/api/workspace/claim", claim)).toHaveLength(1);

  await account.click();
  await opened.getByRole("menuitem", { name: "Sign out" }).click();
  await shell.getByRole("button", { name: "Sign out" }).click();
  await expect.poll(() => opened.isDetached()).toBe(true);
  // All pages load anew, and find what they held.
  await expect.poll(readPattern, { timeout: 20_000 }).toBe("from the link");
  await shell.getByRole("tab").first().click();
  await expect.poll(readPattern, { timeout: 20_000 }).toBe("unsaved");
  await (await getEditor()).getByRole("button", { name: "Account" }).waitFor();
  expect(errors).toEqual([]);
});
