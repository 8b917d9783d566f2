/*
 * Saves a workspace through the editor, closes its tab and opens it again, with a small script
 * answering in place of the file dialog. The script gives the same path for saving and for
 * opening, so the file written in the first half is the one read in the second. Each change is
 * checked on the disk as well as in the tabs.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("a workspace is saved to a file, and opened from it", async () => {
  const profile = createProfile();
  const path = join(profile.folder, "dates.svlb");
  // Stands in for the system's file dialog: the user always chooses this file.
  writeFileSync(join(profile.folder, "zenity"), `#!/bin/sh\necho '${path}'\n`, { mode: 0o755 });
  // The profile folder comes first in PATH, so its zenity is found before an installed one, while
  // other programs stay within reach.
  const application = await startApplication(profile.folder, {
    environment: { PATH: `${profile.folder}:${process.env.PATH}` },
  });
  const editor = await application.getEditor();
  const regex = editor.getByRole("textbox", { name: "Regular expression" });
  const tabs = application.shell.getByRole("tab");
  // Reads the disk on each call, so polling it notices a later write.
  const readFile = () => JSON.parse(readFileSync(path, "utf8")).workspace.regex;

  await regex.fill("a+");
  await application.window.keyboard.press("Control+s");
  await editor.getByRole("button", { name: "Save to file…" }).click();
  await editor.getByText("Workspace saved to file").first().waitFor();
  expect(readFile()).toBe("a+");
  await expect.poll(() => tabs.allInnerTexts()).toEqual(["dates.svlb"]);

  await regex.fill("b+");
  await editor.getByRole("button", { name: "Save & Share" }).click();
  await editor.getByRole("menuitem", { name: "Save to file" }).click();
  // Until the second save is written the file still holds "a+", hence the polling.
  await expect.poll(readFile).toBe("b+");
  await tabs.first().click({ button: "middle" });
  // Closing the only tab leaves a new one named "Match", not an empty bar.
  await expect.poll(() => tabs.allInnerTexts()).toEqual(["Match"]);

  await application.window.keyboard.press("Control+Shift+o");
  await expect.poll(() => tabs.allInnerTexts()).toContain("dates.svlb");
  await tabs
    .and(application.shell.locator("[aria-selected=true]"))
    .getByText("dates.svlb")
    .waitFor();
  // The frame is asked for again because the earlier one was taken from the tab that has been
  // closed.
  const opened = await application.getEditor();
  expect(await opened.getByRole("textbox").first().innerText()).toBe("b+");
  expect(application.errors).toEqual([]);
});
