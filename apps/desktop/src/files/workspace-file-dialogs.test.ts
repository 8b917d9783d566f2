/*
 * Drives a whole test desktop through opening, saving and exporting workspace files, and checks
 * the files on disk, the tabs and the dialogs. Files are opened as a second start of the program
 * would do it, and saved through the runtime of a tab as its page does. Dialogs are answered by
 * functions that a test puts in place beforehand, so the order of these assignments decides which
 * answer a save gets. Full disks, links and permissions are real ones, which ties the tests to a
 * Unix system with /dev/full.
 */
import {
  chmodSync,
  chownSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  truncateSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { CONTENT_VERSION } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { createContent, createDraft, recoveryDetails } from "../test-support/drafts.ts";
import {
  createTestFolder,
  idleStatus,
  TestDesktop,
  type TestTab,
} from "../test-support/test-desktop.ts";

const file = (changes = {}) => ({
  format: "sievelab-workspace",
  version: CONTENT_VERSION,
  workspace: createContent(),
  ...changes,
});
const writeJson = (path: string, value: unknown) => writeFileSync(path, JSON.stringify(value));

/**
 * The profile and the user's files lie in separate folders, so a listing of `folder` shows just
 * what saves have put there. `openFile` gives the text of the error that the opening raised, or
 * undefined when there was none.
 */
async function openDesktop() {
  const desktop = await new TestDesktop(createTestFolder()).run();
  const folder = createTestFolder();
  const path = join(folder, "dates.svlb");
  const openFile = async (name: string) => {
    const { errors } = desktop.host.dialogs;
    const known = errors.length;
    const before = desktop.model;
    desktop.host.application.startAgain([join(folder, name)]);
    // The model is compared by identity: a changed model has to be a new object, or this waits in
    // vain for an opening without an error.
    await desktop.until(() => errors.length > known || desktop.model !== before);
    await desktop.until(() => desktop.model.tabs.every((tab) => !tab.isLoading));
    return errors[known]?.text;
  };
  return { desktop, folder, path, openFile };
}

/** Saves as the editor page does. */
function save(tab: TestTab, regex: string, { saveAs = false } = {}): Promise<boolean> {
  // The workspace travels beside the draft, not in it. The destination is the one in the tab's
  // handoff, so a tab opened from a file saves as "file" and one without a handoff passes null.
  const { workspace: _, ...draft } = createDraft({
    url: "http://tab-1.localhost/",
    destination: tab.handoff?.tab.destination ?? null,
  });
  return tab.runtime.saveWorkspaceFile({
    workspace: createContent({ regex }),
    draft: { ...draft, recovery: recoveryDetails },
    saved: { ...draft, destination: "file", isDirty: false },
    saveAs,
  });
}

test("a workspace saved to a file opens again from it", async () => {
  const { desktop, folder, path, openFile } = await openDesktop();
  desktop.host.dialogs.answerFile = () => path;
  expect(await save(desktop.active, "\\d+")).toBe(true);
  const text = readFileSync(path, "utf8");
  expect(text.split("\n").slice(0, 2)).toEqual(["{", '  "format": "sievelab-workspace",']);
  expect(text.endsWith("\n}")).toBe(true);
  expect(JSON.parse(text)).toEqual(file({ workspace: createContent({ regex: "\\d+" }) }));
  expect(statSync(path).mode & 0o777).toBe(0o600);
  // No temporary file or folder stays beside the saved one.
  expect(readdirSync(folder)).toEqual(["dates.svlb"]);
  desktop.active.runtime.publishWorkspace({ ...idleStatus, destination: "file" });
  expect(desktop.model.tabs[0]?.documentTitle).toBe("dates.svlb");

  const [saved] = desktop.model.tabs;
  await desktop.shell!.runtime.newTab();
  symlinkSync(path, join(folder, "link.svlb"));
  // The link leads to the file of the saved tab, so that tab comes to the front and the count
  // stays at two.
  expect(await openFile("link.svlb")).toBeUndefined();
  expect(desktop.model.tabs).toHaveLength(2);
  expect(desktop.model.activeId).toBe(saved!.id);
  // With its tab closed, the file has to be read from disk again, which shows that the saved text
  // comes back and counts as unchanged.
  await desktop.shell!.runtime.confirmClose([saved!.id]);
  expect(await openFile("dates.svlb")).toBeUndefined();
  expect(desktop.active.handoff?.tab).toMatchObject({
    workspace: { regex: "\\d+" },
    destination: "file",
    isDirty: false,
  });
});

const unsupported = "This file is not a supported SieveLab workspace.";

test.each<[string, unknown, string?]>([
  ["an extra member", file({ extra: 1 })],
  ["a missing member", { ...file(), version: undefined }],
  [
    "a newer version",
    file({ version: 99, workspace: { later: 1 } }),
    "This workspace was saved by a newer version of SieveLab. Update SieveLab to open it.",
  ],
  ["an extra member in its content", file({ workspace: { ...createContent(), extra: 1 } })],
  ["a selection of nothing", file({ workspace: createContent({ selectedTestStringKey: "x" }) })],
  ["no record", []],
])("a workspace file with %s is refused", async (_, content, reason = unsupported) => {
  const { desktop, path, openFile } = await openDesktop();
  // JSON.stringify leaves out a member that is undefined, so the version is really missing from
  // the file.
  writeJson(path, content);
  // The newer file has content of an unknown form as well. It still gets its own sentence, so the
  // version must be judged before the content.
  expect(await openFile("dates.svlb")).toBe(`Could not open dates.svlb. ${reason}`);
  expect(desktop.model.tabs).toHaveLength(1);
});

test("a workspace file of 500 MB is refused without reading it", async () => {
  const { path, openFile } = await openDesktop();
  writeFileSync(path, "");
  // This sets the size to 524,288,000 bytes without writing them, which is enough because the size
  // is checked before the read.
  truncateSync(path, 500 * 1024 * 1024);
  expect(await openFile("dates.svlb")).toBe(
    "Could not open dates.svlb. This file is too large to open.",
  );
});

test("paths that only look like workspace files are refused", async () => {
  const { desktop, folder, openFile } = await openDesktop();
  // The content is valid, so the link to it is refused for the name of its target alone.
  writeJson(join(folder, "real.txt"), file());
  symlinkSync(join(folder, "real.txt"), join(folder, "link.svlb"));
  symlinkSync(join(folder, "missing.svlb"), join(folder, "lost.svlb"));
  mkdirSync(join(folder, "folder.svlb"));
  expect(await openFile("link.svlb")).toMatch("Choose a .svlb workspace file.");
  expect(await openFile("lost.svlb")).toMatch("points to a missing file");
  expect(await openFile("folder.svlb")).toMatch("does not point to a regular file");
  expect(await openFile("none")).toMatch("no longer exists");
  desktop.host.dialogs.answerFile = () => join(folder, "dates.txt");
  await expect(save(desktop.active, "a")).rejects.toThrow("Choose a .svlb workspace file.");
  // The name is refused before anything is written.
  expect(readdirSync(folder)).not.toContain("dates.txt");
});

test("a save goes to the tab's own file without asking, and to no other tab's", async () => {
  const { desktop, folder, path, openFile } = await openDesktop();
  writeJson(path, file());
  // New files get 0o600, so 0o644 shows that a save keeps the mode of a file that exists.
  chmodSync(path, 0o644);
  writeJson(join(folder, "other.svlb"), file());
  await openFile("other.svlb");
  await openFile("dates.svlb");
  expect(await save(desktop.active, "new")).toBe(true);
  expect(desktop.host.dialogs.fileDialogs).toHaveLength(0);
  expect(JSON.parse(readFileSync(path, "utf8")).workspace.regex).toBe("new");
  expect(statSync(path).mode & 0o777).toBe(0o644);

  // This file is open in the other tab. Neither a save nor an export may replace it there.
  desktop.host.dialogs.answerFile = () => join(folder, "other.svlb");
  await expect(save(desktop.active, "x", { saveAs: true })).rejects.toThrow("already open");
  await expect(desktop.active.runtime.exportWorkspace(createContent())).rejects.toThrow(
    "already open",
  );
  // Null stands for a cancelled dialog, which makes the save resolve to false instead of failing.
  desktop.host.dialogs.answerFile = () => null;
  expect(await save(desktop.active, "x", { saveAs: true })).toBe(false);
  rmSync(path);
  // With its file gone, the tab asks where to save although it has a destination, and suggests the
  // old path. The dialog is still answered with null, hence false.
  expect(await save(desktop.active, "x")).toBe(false);
  expect(desktop.host.dialogs.fileDialogs.at(-1)?.suggestedPath).toBe(path);
});

test("a file that another program changed is not overwritten unasked", async () => {
  const { desktop, path, openFile } = await openDesktop();
  writeJson(path, file());
  await openFile("dates.svlb");
  writeJson(path, file({ workspace: createContent({ regex: "from elsewhere" }) }));
  await expect(save(desktop.active, "mine")).rejects.toThrow("Another program changed this file.");
  expect(readFileSync(path, "utf8")).toMatch("from elsewhere");
  desktop.host.dialogs.answerFile = () => path;
  // Choosing the file in a dialog counts as consent. After that the tab knows the new content, so
  // the next plain save passes without a question.
  expect(await save(desktop.active, "mine", { saveAs: true })).toBe(true);
  expect(await save(desktop.active, "mine again")).toBe(true);
  expect(readFileSync(path, "utf8")).toMatch("mine again");
});

test("a file that changed since it was opened shows its new content when opened again", async () => {
  const { desktop, path, openFile } = await openDesktop();
  const { dialogs } = desktop.host;
  const change = (regex: string) => {
    const text = JSON.stringify(file({ workspace: createContent({ regex }) }));
    // Some editors put a byte-order mark first.
    writeFileSync(path, `\ufeff${text}`);
  };
  const getRegex = () => desktop.active.handoff?.tab.workspace?.regex;
  change("old");
  await openFile("dates.svlb");
  change("new");
  await openFile("dates.svlb");
  // A tab without changes of its own takes the new content silently. The two tabs are the one from
  // the start and the file's, which is used again.
  expect([getRegex(), desktop.model.tabs.length, dialogs.messages]).toEqual(["new", 2, []]);

  await desktop.active.save({ destination: "file", workspace: createContent({ regex: "mine" }) });
  change("newest");
  // `openFile` would wait for an error or a new model; what is awaited here is the question.
  desktop.host.application.startAgain([path]);
  await desktop.until(() => dialogs.messages.length);
  await desktop.host.settle();
  expect(dialogs.messages).toMatchObject([{ message: "Another program changed dates.svlb." }]);
  // Under the default answer the user's draft stays; answer 1 below takes the content of the file
  // instead.
  expect(desktop.active.draft?.workspace?.regex).toBe("mine");
  dialogs.answerMessage = () => 1;
  await openFile("dates.svlb");
  expect(getRegex()).toBe("newest");
});

test("what a killed save left beside the user's file goes at the next start", async () => {
  const { desktop, folder } = await openDesktop();
  const profile = desktop.host.application.folders.userData;
  mkdirSync(join(folder, ".sievelab-export-abc/x"), { recursive: true });
  // The note in the profile is what the next start goes by. It removes the folder only if its name
  // begins with the export prefix, as this one does.
  writeFileSync(join(profile, "unfinished-save"), join(folder, ".sievelab-export-abc"));
  await desktop.quit();
  await new TestDesktop(profile).run();
  // The folder is removed without the start waiting for it, so the listing has to be polled.
  await expect.poll(() => readdirSync(folder)).toEqual([]);
});

test("a folder that cannot be written leaves the file and nothing else", async ({ skip }) => {
  const { desktop, folder, path, openFile } = await openDesktop();
  writeJson(path, file());
  await openFile("dates.svlb");
  const before = readFileSync(path, "utf8");
  chmodSync(folder, 0o555);
  // For the administrator no folder is read-only.
  const isAdministrator = process.getuid?.() === 0;
  if (isAdministrator) {
    // The file is given to the user that the process then acts as, so that the folder is what
    // stands in the way, not the file.
    chownSync(path, 65534, 65534);
    try {
      process.seteuid!(65534);
    } catch {
      skip("Debian's own Node lets nobody act as another user.");
    }
  }
  // The failure is kept as text, so that the user and the folder's mode are restored before an
  // expectation can end the test.
  const saved = await save(desktop.active, "new").catch((error: Error) => error.message);
  if (isAdministrator) process.seteuid!(0);
  chmodSync(folder, 0o755);
  expect(saved).toMatch("You may not write");
  expect(readFileSync(path, "utf8")).toBe(before);
  expect(readdirSync(folder)).toEqual(["dates.svlb"]);
});

test("a full disk keeps nobody from saving to another one", async () => {
  const { desktop, path } = await openDesktop();
  const { application, unwritten } = desktop.host;
  // A write of the session index through this name ends in /dev/full, while the folder of the
  // user's file has room.
  const full = join(application.folders.userData, "session/index.json.tmp");
  symlinkSync("/dev/full", full);
  desktop.host.dialogs.answerFile = () => path;
  expect(await save(desktop.active, "first")).toBe(true);
  desktop.active.runtime.publishWorkspace({ ...idleStatus, destination: "file" });
  expect(desktop.model.tabs[0]?.documentTitle).toBe("dates.svlb");
  // `save` reads the destination from the handoff. Set to "file", it lets the second save go to
  // the known path, so one dialog is counted in all.
  desktop.active.handoff!.tab.destination = "file";
  expect(await save(desktop.active, "second")).toBe(true);
  expect(readFileSync(path, "utf8")).toMatch("second");
  expect(desktop.host.dialogs.fileDialogs).toHaveLength(1);

  // This removes the link, not the device, so the writes that failed can now be repeated.
  rmSync(full);
  // The page knows that the shell has the text, and sends only what else has changed.
  const { workspace: _, ...metadata } = createDraft({ destination: "file", isDirty: false });
  await desktop.active.runtime.checkpoint({ ...metadata, leftSidebarWidth: 300 }, null);
  await unwritten.repeat();
  expect(unwritten.error).toBeNull();
  await desktop.quit();
  const next = await new TestDesktop(application.folders.userData).run();
  // The last checkpoint carried null for the workspace, so "second" must come from what the shell
  // kept of the save.
  expect(next.active.handoff?.tab).toMatchObject({
    workspace: { regex: "second" },
    destination: "file",
  });
});

test("quitting waits for a save, but not for a dialog of another tab", async () => {
  const { desktop, path } = await openDesktop();
  let choose = (_path: string | null) => {};
  // The promise stays open until the test calls `choose`, as a dialog does that nobody has
  // answered.
  desktop.host.dialogs.answerFile = () =>
    new Promise((resolve) => {
      choose = resolve;
    });
  const slow = save(desktop.active, "slow");
  // The slow save must have asked before the answer is replaced below, or it would get the path
  // meant for the quick one.
  await desktop.until(() => desktop.host.dialogs.fileDialogs.length === 1);
  await desktop.shell!.runtime.newTab();
  desktop.host.dialogs.answerFile = () => path;
  // The quick save ends while the other tab's dialog is still open, so one tab does not hold up
  // another.
  expect(await save(desktop.active, "quick")).toBe(true);
  desktop.host.application.quit();
  await desktop.host.settle();
  // The slow save is still under way, so the program has not quit. Cancelling its dialog ends the
  // save with false, and quitting goes on.
  expect(desktop.host.application.hasQuit).toBe(false);
  choose(null);
  expect(await slow).toBe(false);
  await desktop.until(() => desktop.host.application.hasQuit);
});
