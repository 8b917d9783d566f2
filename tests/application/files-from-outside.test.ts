/*
 * Brings workspace files into one running application by a start parameter, by further starts and
 * by drops on the tab bar and on an editor, then quits and starts again. After each step the tab
 * bar is read as a list of titles with "> " before the selected one, which shows order, doubles
 * and selection at once. The steps build on each other's tabs, so their order matters.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Locator } from "playwright-core";
import { expect, test } from "vitest";
import { createContent } from "../../apps/desktop/src/test-support/drafts.ts";
import { type Application, createProfile, startApplication } from "../support/application.ts";

async function readTabs({ shell }: Application): Promise<string[]> {
  const tabs = await shell.getByRole("tab").all();
  return Promise.all(
    tabs.map(async (tab) => {
      const isSelected = (await tab.getAttribute("aria-selected")) === "true";
      return `${isSelected ? "> " : ""}${await tab.innerText()}`;
    }),
  );
}

test("files open in the running window, each in one tab, and are there after a restart", async () => {
  const profile = createProfile();
  const [a, b, c, d] = ["a", "b", "c", "d"].map((regex) => {
    const path = join(profile.folder, `${regex}.svlb`);
    const workspace = createContent({ regex });
    writeFileSync(path, JSON.stringify({ format: "sievelab-workspace", version: 1, workspace }));
    return path;
  });
  const first = await startApplication(profile.folder, { parameters: [a!] });
  await expect.poll(() => readTabs(first)).toEqual(["> a.svlb"]);
  await first.startAgain(b!);
  await expect.poll(() => readTabs(first)).toEqual(["a.svlb", "> b.svlb"]);
  // This file is open already, so its tab is selected and no third one appears.
  await first.startAgain(a!);
  await expect.poll(() => readTabs(first)).toEqual(["> a.svlb", "b.svlb"]);

  const session = await first.window.context().newCDPSession(first.window);
  const drop = async (path: string, target: Locator) => {
    const data = { items: [], files: [path], dragOperationsMask: 1 };
    // The pointer goes 20 by 10 pixels into the target from its top left corner. A target without
    // a box counts as lying at 0, 0.
    const { x = 0, y = 0 } = (await target.boundingBox()) ?? {};
    // The second move is over what an editor shows while files are dragged across it.
    for (const type of ["dragEnter", "dragOver", "dragOver", "drop"] as const) {
      await session.send("Input.dispatchDragEvent", { type, x: x + 20, y: y + 10, data });
    }
  };
  // The first tab is selected at this point, so the drop has to bring the second one forward
  // instead of opening the file twice.
  await drop(b!, first.shell.getByRole("tab").last());
  await expect.poll(() => readTabs(first)).toEqual(["a.svlb", "> b.svlb"]);
  const editor = await first.getEditor();
  await drop(c!, editor.getByRole("textbox", { name: "Test String" }));
  await expect.poll(() => readTabs(first)).toEqual(["a.svlb", "b.svlb", "> c.svlb"]);
  // A pattern takes no files, so it must not be written full with one.
  const next = await first.getEditor();
  const pattern = next.getByRole("textbox", { name: "Regular Expression" });
  await drop(d!, pattern);
  await expect.poll(() => readTabs(first)).toEqual(["a.svlb", "b.svlb", "c.svlb", "> d.svlb"]);
  // The next start shows the tab that was in view.
  await first.getEditor();
  await first.quit();

  const second = await startApplication(profile.folder);
  // No file is named on this start, so the tabs, their order and the selection can come only from
  // the profile.
  expect(await readTabs(second)).toEqual(["a.svlb", "b.svlb", "c.svlb", "> d.svlb"]);
  await second.shell.getByRole("tab").first().click();
  await expect.poll(() => readTabs(second)).toEqual(["> a.svlb", "b.svlb", "c.svlb", "d.svlb"]);
  const restored = await second.getEditor();
  expect(await restored.getByRole("textbox").first().innerText()).toBe("a");
  expect([...first.errors, ...second.errors]).toEqual([]);
});
