/*
 * Starts the application once for each folder in old-data and reads the first lines of the
 * editor's three text fields after each step. The copied data must bring back a first and a second
 * tab. A file path and two sievelab links, each handed over by starting again, must then select
 * the third, fourth and fifth tab, so the order of these steps fixes the indexes that are waited
 * for.
 */
import { cpSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

const folder = join(import.meta.dirname, "old-data");

/*
 * What people have on their disks: their session, workspace files and server, as the last program of each
 * content version left them. Whoever adds a version keeps those of the one before here.
 */
test.each(readdirSync(folder))("drafts, files and saved workspaces of %s open", async (version) => {
  const profile = createProfile();
  const data = join(profile.folder, "SieveLab");
  // The application writes to its profile, so it gets a copy and the kept data stays as it is.
  cpSync(join(folder, version), data, { recursive: true });
  const { shell, getEditor, startAgain, errors } = await startApplication(profile.folder);
  const tabs = shell.getByRole("tab");

  async function readEditor(): Promise<string[]> {
    const editor = await getEditor();
    const texts = ["Regular expression", "Replacement", "Test String"];
    const read = (name: string) => editor.getByRole("textbox", { name }).first().innerText();
    // Only the first line counts, so a test string of several lines still equals "24-12".
    return (await Promise.all(texts.map(read))).map((text) => text.split("\n")[0]!);
  }
  async function open(index: number): Promise<void> {
    await tabs.nth(index).click();
    await tabs.nth(index).and(shell.locator("[aria-selected=true]")).waitFor();
  }

  const file = join(data, "dates.svlb");
  const { regex, substString } = JSON.parse(readFileSync(file, "utf8")).workspace;
  const dates = [regex, substString, "24-12"];
  await expect.poll(readEditor).toEqual(dates);
  await open(1);
  // The second tab differs in its pattern alone, so reading the first tab by mistake can't pass
  // here.
  await expect.poll(readEditor).toEqual(["changed since", ...dates.slice(1)]);

  await startAgain(file);
  await tabs.nth(2).and(shell.locator("[aria-selected=true]")).waitFor();
  await expect.poll(readEditor).toEqual(dates);

  await startAgain("sievelab://open?url=/r/TWR507/1");
  await tabs.nth(3).and(shell.locator("[aria-selected=true]")).waitFor();
  await expect.poll(readEditor).toEqual(dates);
  await startAgain("sievelab://open?url=/p/X6BPQ1/1");
  await tabs.nth(4).and(shell.locator("[aria-selected=true]")).waitFor();
  const pipeline = await getEditor();
  await pipeline.getByText("Dates").first().waitFor();
  expect(errors).toEqual([]);
});
