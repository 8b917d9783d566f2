/*
 * Checks which page may say what to the desktop, and what happens to values of the wrong shape.
 * The tests either use a page's runtime or speak on a channel directly, which lets them pose as
 * another sender. A refused request rejects, a refused one-way message has no effect, and the
 * synchronous bootstrap answers with an empty state.
 */
import type { MemoryPage } from "@sievelab/desktop-host";
import { expect, test } from "vitest";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { createTestFolder, TestDesktop } from "../test-support/test-desktop.ts";

const open = () => new TestDesktop(createTestFolder()).run();

/** Whoever speaks here must not be listened to. */
const strangers: [string, (desktop: TestDesktop) => ReturnType<MemoryPage["speak"]>][] = [
  ["a frame inside a page", ({ active }) => active.page.speak({ isMainFrame: false })],
  [
    "a page at another address",
    ({ active }) => active.page.speak({ address: "https://x.example/" }),
  ],
  [
    "an address that only begins alike",
    ({ shell }) => shell!.page.speak({ address: "svlb://editor.x/" }),
  ],
  [
    "a page of another window",
    ({ host }) => {
      // This page has the editor's own address but belongs to neither a tab nor the shell, so a
      // matching address alone must not be enough.
      const { page } = host.createView({ developerTools: false });
      return page.speak({ address: "svlb://editor/" });
    },
  ],
];

test.each(strangers)("%s is refused", async (_, speak) => {
  const desktop = await open();
  const { id } = desktop.active;
  await desktop.active.save({ workspace: createContent({ regex: "kept" }) });
  const stranger = speak(desktop);
  const refusal = "This action requires a desktop editor.";
  for (const [channel, value] of [
    ["desktop:new-tab", null],
    ["desktop:confirm-close", [id]],
    ["desktop:export", createContent()],
    ["desktop:refresh-access", null],
  ] as const) {
    // The channel is given to expect as its message, so that a failure inside the loop names it.
    await expect(stranger.request(channel, value), channel).rejects.toThrow(refusal);
  }
  await expect(stranger.request("desktop:checkpoint", createDraft(), "id")).rejects.toThrow(
    refusal,
  );
  // Either outcome of this request is accepted; what counts is that the checks at the end still
  // hold.
  await stranger.request("desktop:checkpoint", createDraft(), null).catch(() => {});
  // One-way messages give no answer, so only the state checked below shows that they were dropped.
  // Had the preferences been accepted, the theme's source would no longer be "system".
  stranger.send("desktop:workspace-started", false);
  stranger.send("desktop:preferences", { theme: "dark" }, "/");
  expect(stranger.sendSynchronous("desktop:bootstrap")).toMatchObject({
    role: "unowned",
    model: { tabs: [] },
    access: { account: null },
  });
  expect(desktop.model.tabs).toHaveLength(1);
  expect(desktop.host.theme.source).toBe("system");
  // Quitting comes before the last check so that errors shown while closing count too.
  await desktop.quit();
  expect(desktop.host.dialogs.errors).toEqual([]);
});

test("a tab's page cannot do what is the shell page's, nor the other way round", async () => {
  const desktop = await open();
  const refusal = "This action requires a desktop editor.";
  // The first two requests belong to the shell page and the export to a tab's page, which is
  // refused with a message of its own.
  await expect(desktop.active.runtime.newTab()).rejects.toThrow(refusal);
  await expect(desktop.active.runtime.confirmClose([desktop.active.id])).rejects.toThrow(refusal);
  await expect(desktop.shell!.runtime.exportWorkspace(createContent())).rejects.toThrow(
    "Invalid workspace.",
  );
  // Having nothing to take is an ordinary answer for both pages, not a refusal.
  expect(await desktop.shell!.runtime.takeWorkspace()).toBeNull();
  expect(await desktop.active.runtime.takeWorkspace()).toBeNull();
});

// These values are sent as the shell page, so it is the value that gets refused: a list that names
// a tab twice, a text instead of a list, a name of 81 characters.
test.each<[string, unknown, string]>([
  ["desktop:reorder-workspaces", ["a", "a"], "Invalid workspace list."],
  ["desktop:request-close", "a", "Invalid workspace list."],
  ["desktop:confirm-close", [1], "Invalid workspace list."],
  ["desktop:rename-workspace", { id: "a", name: "x".repeat(81) }, "Invalid workspace name."],
  ["desktop:rename-workspace", null, "Invalid workspace name."],
  ["desktop:select-workspace", { id: "a" }, "This workspace is no longer open."],
  ["desktop:connect-to-server", "https://x.example", "This edition connects to SieveLab."],
])("%s refuses what is not a request of its kind", async (channel, value, message) => {
  const { shell } = await open();
  await expect(shell!.page.speak().request(channel, value)).rejects.toThrow(message);
});

test("settings changes go through the shell page, errors to the page in front", async () => {
  const { shell, active } = await open();
  // One list for both pages also checks the order in which the messages arrive.
  const heard: unknown[] = [];
  shell!.runtime.onPreferenceChange((action) => heard.push(action));
  active.runtime.onShellError((message) => heard.push(message));
  active.runtime.onPreferences((settings) => heard.push(settings));
  active.runtime.changePreference({ type: "settings/settingsReset" });
  shell!.runtime.reportShellError("It failed.");
  shell!.runtime.publishPreferences({ theme: "auto", textSize: "large" }, "/");
  // The path leads to another site, so these settings are dropped as a whole and "dark" is missing
  // from what was heard.
  shell!.runtime.publishPreferences({ theme: "dark" }, "https://x.example/");
  expect(heard).toEqual([
    { type: "settings/settingsReset" },
    "It failed.",
    { theme: "auto", textSize: "large" },
  ]);
  active.runtime.editHistory("undo");
  expect(active.page.edits).toEqual(["undo"]);
});
