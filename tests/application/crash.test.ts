import { expect, onTestFinished, test } from "vitest";
import { type Application, createProfile, startApplication } from "../support/application.ts";

/** What the user sees of the pattern and of the test string. */
async function readTexts(application: Application): Promise<string[]> {
  const editor = await application.getEditor();
  return editor.getByRole("textbox").allInnerTexts();
}

test("what was typed is there again after a crash", async () => {
  const profile = createProfile();
  onTestFinished(profile.remove);
  const first = await startApplication(profile.folder);
  const editor = await first.getEditor();
  await editor.getByRole("textbox", { name: "Regular expression" }).fill("(\\w+)@(\\w+)");
  await editor.getByRole("textbox", { name: "Test String" }).fill("ada@example\nbob@test");
  const texts = await readTexts(first);
  // A draft is sent two seconds after the last key at the latest.
  await new Promise((resolve) => setTimeout(resolve, 3000));
  await first.kill();

  const second = await startApplication(profile.folder);
  expect(await readTexts(second)).toEqual(texts);
  expect([...first.errors, ...second.errors]).toEqual([]);
});
