/*
 * Pastes an access log of 100,000 lines into a pipeline of three layers and checks what each layer
 * reports in the execution trace. The steps build on one another: the counts after an edit depend
 * on which layers are switched on by then. Before the kill, the session on disk is polled until it
 * holds the last pattern, and a second start must show the same trace apart from its times.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

/** An access log in which every fourth request fails, in 50 ways. */
const log = Array.from({ length: 100_000 }, (_, index) => {
  // A failing index is a multiple of 4, so index % 50 gives 25 paths, index % 3 gives 3 statuses
  // and index % 7 gives 7 hosts. These counts share no divisor, so all 25 × 3 × 7 = 525
  // combinations occur. That is what "Unique lines" keeps of the 25,000 failing lines.
  const status = index % 4 === 0 ? 500 + (index % 3) : 200;
  const path = index % 4 === 0 ? `/orders/${index % 50}` : `/index/${index}`;
  return `10.0.0.${index % 7} - - [10/Oct/2025:13:55:36 +0000] "GET ${path} HTTP/1.1" ${status} 1 "-"\n`;
}).join("");

async function addLayer(editor: Frame, group: string, name: string): Promise<void> {
  await editor.getByRole("button", { name: "Add layer" }).first().click();
  // Exact, because a name otherwise matches as a part too: "Regex" would also fit "Regex
  // substitution".
  await editor.getByRole("menuitem", { name: group, exact: true }).click();
  await editor.getByRole("menuitem", { name, exact: true }).click();
}

/** The rows of the layers in the trace: name, lines, time and effect. */
function readTrace(editor: Frame): Promise<string[][]> {
  // Two rows stand above those of the layers and are skipped. The callback reads all rows in one
  // go within the page, so the values belong to the same moment.
  return editor
    .getByRole("table", { name: "Execution trace" })
    .getByRole("row")
    .evaluateAll((rows) =>
      rows
        .slice(2)
        .map((row) => [0, 2, 4, 5].map((cell) => row.children[cell]!.textContent.trim())),
    );
}

/** The pattern of the last layer, as the session on disk has it. */
function readSavedPattern(profileFolder: string): string {
  const read = (path: string) =>
    JSON.parse(readFileSync(join(profileFolder, "SieveLab/session", path), "utf8"));
  // The index names the draft file of the first tab. While that draft has no layers the result is
  // undefined, and a poll simply reads again.
  const draft = read("index.json").tabs[0].snapshotFileName;
  return read(`drafts/${draft}`).pipeline.layers.at(-1)?.regex;
}

test("a log goes through its layers, an edit runs what follows, and all is there after a crash", async () => {
  const profile = createProfile();
  const first = await startApplication(profile.folder);
  const editor = await first.getEditor();
  const status = editor.getByRole("region", { name: "Execution trace" }).getByRole("status");
  const waitForStatus = (text: string) => status.getByText(text).waitFor();
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });

  // On a busy machine the menu that cancels a run would open after the usual limit.
  await pattern.press("Control+Shift+Comma");
  await editor.getByRole("button", { name: "Matching", exact: true }).click();
  const limit = editor.getByRole("group", { name: "Maximum execution time" }).getByRole("textbox");
  await limit.fill("100");
  await limit.press("Enter");
  await editor.getByRole("button", { name: "Close", exact: true }).click();

  await editor.getByRole("link", { name: "Text Pipeline" }).click();
  // A paste event made in the page hands over the whole text at once, without touching the
  // system's clipboard.
  await editor.getByRole("textbox", { name: "Input" }).evaluate((element, text) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", text);
    const options = { clipboardData, bubbles: true, cancelable: true };
    element.dispatchEvent(new ClipboardEvent("paste", options));
  }, log);
  await editor.getByRole("button", { name: "Confirm" }).click();
  await addLayer(editor, "Filter", "Keep NGINX 5xx requests");
  await addLayer(editor, "Text", "Unique lines");
  await addLayer(editor, "Regex", "Regex substitution");
  await pattern.fill("10\\.0\\.0\\.\\d");
  await editor.getByRole("textbox", { name: "Replacement" }).fill("host");
  const output = editor.getByRole("textbox", { name: "Output", exact: true });
  await output.getByText("host - - ").first().waitFor();
  await waitForStatus("Pipeline completed");
  // The filter's row is kept with its time, which can't be foreseen, to compare it after the next
  // edit.
  const [filter, ...rest] = await readTrace(editor);
  expect([filter, ...rest]).toEqual([
    [
      "1. Keep NGINX 5xx requests",
      "100,000 → 25,000",
      expect.any(String),
      "25,000 kept / 75,000 removed",
    ],
    ["2. Unique lines", "25,000 → 525", expect.any(String), "24,475 duplicates removed"],
    ["3. Substitution", "525 → 525", expect.any(String), "525 replacements"],
  ]);

  // Each step shows what it changed.
  await editor.getByRole("combobox", { name: "Output view" }).click();
  await editor.getByRole("option", { name: "Changes" }).click();
  const removed = editor.getByRole("group", { name: "Input changes" }).locator("del");
  expect(await removed.first().innerText()).toBe("10.0.0.0");
  await editor.getByRole("tab", { name: "Unique lines" }).click();
  // The first 525 failing lines are all different, so the output is the beginning of the input.
  // The button folds 522 of these unchanged lines, which leaves 3 outside it.
  await editor.getByRole("button", { name: "522 unchanged lines" }).waitFor();

  // The filter before it keeps its output, and the time that it took.
  await editor.getByRole("tab", { name: "Unique lines" }).click({ button: "right" });
  await editor.getByRole("menuitem", { name: "Operation" }).click();
  await editor.getByRole("menuitemradio", { name: "Limit lines" }).click();
  // The layer now lets ten lines through, and the pattern matches once in each.
  await editor.getByText("10 replacements").waitFor();
  expect((await readTrace(editor))[0]).toEqual(filter);

  // A search that begins anew at every letter takes longer than anybody waits.
  await editor.getByRole("tab", { name: "Substitution" }).click();
  await editor.getByRole("tab", { name: "Limit lines" }).click({ button: "right" });
  await editor.getByRole("menuitem", { name: "Disable" }).click();
  // A disabled layer passes its input on, so all 25,000 filtered lines reach the substitution,
  // duplicates included.
  await editor.getByText("25,000 replacements").first().waitFor();
  // The log contains neither "#" nor "never", so each attempt runs on to the end of the text
  // before it fails.
  await pattern.fill("[^#]*?never");
  await editor.getByRole("button", { name: "Pipeline actions" }).click();
  await editor.getByRole("menuitem", { name: "Cancel pipeline" }).click();
  await waitForStatus("Pipeline cancelled");
  // The disabled layer counts as completed, so only the cancelled substitution is missing.
  await editor.getByText("Completed 2 of 3 layers").waitFor();
  await pattern.fill("10\\.0");
  await editor.getByText("25,000 replacements").first().waitFor();
  const trace = await readTrace(editor);
  // A kill leaves no time for saving, so the last edit must be on disk before it.
  await expect.poll(() => readSavedPattern(profile.folder)).toBe("10\\.0");
  await first.kill();

  const second = await startApplication(profile.folder);
  const restored = await second.getEditor();
  await restored.getByText("25,000 replacements").first().waitFor();
  const withoutTimes = (rows: string[][]) =>
    rows.map(([name, lines, , effect]) => [name, lines, effect]);
  expect(withoutTimes(await readTrace(restored))).toEqual(withoutTimes(trace));
  expect(await restored.getByRole("textbox", { name: "Regular expression" }).innerText()).toBe(
    "10\\.0",
  );
  expect([...first.errors, ...second.errors]).toEqual([]);
});
