/*
 * Types a pattern and a test string, kills the application, and checks that a second start on the
 * same profile shows the same texts. The kill may come only once the session on disk holds the
 * test string.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { type Application, createProfile, startApplication } from "../support/application.ts";

/** What the user sees of the pattern and of the test string. */
async function readTexts(application: Application): Promise<string[]> {
  const editor = await application.getEditor();
  return editor.getByRole("textbox").allInnerTexts();
}

/** The test string of the only tab, as the session on disk has it. */
function readSavedText(profileFolder: string): string {
  const read = (path: string) =>
    JSON.parse(readFileSync(join(profileFolder, "SieveLab/session", path), "utf8"));
  // The index names the draft file of the tab, so the two files are read one after the other.
  const draft = read("index.json").tabs[0].snapshotFileName;
  return read(`drafts/${draft}`).testStrings[0].value;
}

test("what was typed is there again after a crash", async () => {
  const profile = createProfile();
  const first = await startApplication(profile.folder);
  const editor = await first.getEditor();
  await editor.getByRole("textbox", { name: "Regular expression" }).fill("(\\w+)@(\\w+)");
  await editor.getByRole("textbox", { name: "Test String" }).fill("ada@example\nbob@test");
  const texts = await readTexts(first);
  // Without this wait the kill could come before the draft is written, and the result would hang
  // on timing.
  await expect.poll(() => readSavedText(profile.folder)).toBe("ada@example\nbob@test");
  await first.kill();

  const second = await startApplication(profile.folder);
  expect(await readTexts(second)).toEqual(texts);
  expect([...first.errors, ...second.errors]).toEqual([]);
});
