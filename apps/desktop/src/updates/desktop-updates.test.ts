/*
 * Tests the way of an update from offer to installation on the shell in memory. MemoryUpdates
 * plays the update client: its offer is a version, null or an error, and the tests end or fail its
 * download by hand. startInstalled starts the application and waits for the first check, after
 * which the tests act through a tab's page or the menu and compare the state that the shell page
 * hears.
 */
import { MemoryUpdates } from "@sievelab/desktop-host";
import { type DesktopUpdateState, IDLE_UPDATE } from "@sievelab/schemas";
import { expect, test, vi } from "vitest";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { createTestFolder, TestDesktop } from "../test-support/test-desktop.ts";

/** An installed application, for which a newer version may be on offer. */
async function startInstalled(offer: string | null) {
  const desktop = new TestDesktop(createTestFolder());
  const client = new MemoryUpdates();
  client.offer = offer;
  // Has to be in place before the start, because DesktopUpdates reads host.updates once, in its
  // constructor.
  desktop.host.updates = client;
  await desktop.run();
  let state: DesktopUpdateState = IDLE_UPDATE;
  desktop.shell!.runtime.onUpdate((update) => {
    state = update;
  });
  // Looking for updates begins without the tests asking, so they wait until that check has been
  // made and is over.
  await desktop.until(() => client.checks && state.status !== "checking");
  return {
    desktop,
    client,
    getState: () => state,
    // The default is read at each call, so it stands for the newest state unless a test passes an
    // older one.
    apply: (shown = state) => desktop.active.runtime.applyUpdate(shown),
    /** Chooses the menu's command, and gives what it says. */
    async askMenu() {
      desktop.host.menus.bar?.find("check-updates")?.click();
      const { messages } = desktop.host.dialogs;
      // Counting after the click is early enough, since checkForUpdates awaits the check before it
      // shows a box.
      const count = messages.length;
      await desktop.until(() => messages.length > count);
      return messages.at(-1)!;
    },
  };
}

test("an update is downloaded when the user wants it, and installed after the drafts are saved", async () => {
  const { desktop, client, getState, apply, askMenu } = await startInstalled("2.0.0");
  expect(getState()).toMatchObject({ status: "available", version: "2.0.0" });
  const available = getState();
  // Not awaited here: the download stays open until finishDownload, which leaves room to test what
  // happens during it.
  const downloading = apply();
  client.emit("progress", { percent: 41.7 });
  expect((await askMenu()).message).toBe("Downloading update… 42%");
  // A button that shows what was before does nothing.
  await apply(available);
  client.finishDownload();
  await downloading;
  expect(getState()).toMatchObject({ status: "downloaded", percent: 100 });

  // Set in the page without being sent, so it can only be restored later if the shell asks for the
  // draft before it ends.
  desktop.active.draft = createDraft({ workspace: createContent({ regex: "last word" }) });
  await apply();
  expect(client.isInstalled).toBe(true);
  await desktop.quit();
  // A second application on the same profile shows what really reached the disk.
  const next = await new TestDesktop(desktop.host.application.folders.userData).run();
  expect(next.active.handoff?.tab.workspace?.regex).toBe("last word");
});

test("a failed download can be tried again, and is forgotten with the next version", async () => {
  // A failed update is also logged with console.warn, which would clutter the output.
  vi.spyOn(console, "warn").mockReturnValue();
  const { desktop, client, getState, apply, askMenu } = await startInstalled("2.0.0");
  const failing = apply();
  client.finishDownload(new Error("broken"));
  // Resolves despite the failure, because the error goes into the state and a dialog instead of to
  // the caller.
  await failing;
  const error = "SieveLab update failed";
  expect(getState()).toMatchObject({ status: "available", error, percent: null });
  expect(desktop.host.dialogs.errors).toEqual([
    { title: error, text: "Please try again in a moment." },
  ]);
  // The menu checks again and finds 2.0.0 once more, so the error is kept; 2.1.0 below differs
  // from it and clears the error.
  expect(await askMenu()).toMatchObject({ message: error, buttons: ["Later", "Retry download"] });
  client.offer = "2.1.0";
  expect((await askMenu()).message).toBe("SieveLab 2.1.0 is available. Download it now?");
  expect(getState().error).toBe(null);
});

test("the menu says when there is nothing new, and when nobody could be asked", async () => {
  const { client, getState, askMenu } = await startInstalled(null);
  expect((await askMenu()).message).toBe("SieveLab 1.0.0 is up to date.");
  client.offer = new Error("offline");
  expect((await askMenu()).message).toBe("Could not check for updates.");
  // A check that fails puts back the state from before it, here idle.
  expect(getState()).toEqual(IDLE_UPDATE);
});

test("quitting ends a download without a word", async () => {
  const { desktop, apply } = await startInstalled("2.0.0");
  // The page's call may fail as the application goes; what counts is that the aborted download
  // shows no error.
  const downloading = apply().catch(() => {});
  await desktop.quit();
  await downloading;
  expect(desktop.host.dialogs.errors).toEqual([]);
});
