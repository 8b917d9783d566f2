import { existsSync, mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { createTestFolder, TestDesktop } from "../test-support/test-desktop.ts";
import { runDesktop } from "./run-desktop.ts";

test("a restart brings back tabs, names, order and texts", async () => {
  const profile = createTestFolder();
  const first = await new TestDesktop(profile).run();
  expect(first.window.isVisible).toBe(true);
  const { runtime } = first.shell!;
  await runtime.newTab();
  await runtime.newTab();
  const [a, b, c] = first.model.tabs.map((tab) => tab.id);
  await runtime.renameWorkspace(b!, " Dates ");
  await runtime.reorderWorkspaces([c!, b!]);
  await runtime.selectWorkspace(b!);
  await first.active.save({ workspace: createContent({ regex: "\\d{4}" }) });
  await first.quit();

  const second = await new TestDesktop(profile).run();
  expect(second.model.tabs.map((tab) => tab.id)).toEqual([c, b, a]);
  expect(second.model.tabs.map((tab) => tab.customName)).toEqual([undefined, "Dates", undefined]);
  // Tabs without a page look as they did when they had one.
  expect(second.model.tabs.map((tab) => tab.viewKey)).toEqual(["match", "match", "match"]);
  expect(second.active.id).toBe(b);
  // A tab gets its page only when it is looked at.
  expect([...second.tabs.keys()]).toEqual([b]);
  expect(second.active.handoff?.tab.workspace?.regex).toBe("\\d{4}");
});

test("a second start brings the window to the front and hands its arguments over", async () => {
  const desktop = await new TestDesktop(createTestFolder()).run();
  const folder = createTestFolder();
  writeFileSync(join(folder, "notes.txt"), "");
  desktop.window.isMinimised = true;
  desktop.host.application.startAgain(["--flag", "new-tab"]);
  await desktop.until(() => desktop.model.tabs.length === 2);
  expect(desktop.window.isMinimised).toBe(false);
  desktop.host.application.startAgain([join(folder, "notes.txt")]);
  await desktop.until(() => desktop.active.handoff?.fileImport?.name === "notes.txt");
  expect(desktop.host.windows).toHaveLength(1);
});

test("launches wait while the shell page asks something", async () => {
  const desktop = await new TestDesktop(createTestFolder()).run();
  desktop.shell!.runtime.setShellLayout(40, "modal");
  desktop.host.application.startAgain(["new-tab"]);
  await desktop.host.settle();
  expect(desktop.model.tabs).toHaveLength(1);
  desktop.shell!.runtime.setShellLayout(40, "workspace");
  await desktop.until(() => desktop.model.tabs.length === 2);
});

test("a file that cannot be opened at the start leaves one empty tab and a message", async () => {
  const desktop = await new TestDesktop(createTestFolder()).run(["/none/notes.txt"]);
  await desktop.until(() => desktop.model.activeId);
  expect(desktop.model.tabs).toHaveLength(1);
  expect(desktop.host.dialogs.errors).toMatchObject([
    { text: "Could not open notes.txt. This file no longer exists." },
  ]);
});

test("the process leaves at once when the application already runs", async () => {
  const desktop = new TestDesktop(createTestFolder());
  desktop.host.application.instance = "handed-over";
  await runDesktop(desktop.host, "");
  expect(desktop.host.application.hasQuit).toBe(true);
  expect(desktop.host.windows).toHaveLength(0);
});

test("closing the window saves what the pages hold and ends the application", async () => {
  const profile = createTestFolder();
  const desktop = await new TestDesktop(profile).run();
  desktop.active.draft = createDraft({ workspace: createContent({ regex: "last word" }) });
  desktop.window.requestClose();
  await desktop.until(() => desktop.host.application.hasQuit);
  const next = await new TestDesktop(profile).run();
  expect(next.active.handoff?.tab.workspace?.regex).toBe("last word");
});

test.each<[string, string, (desktop: TestDesktop) => void]>([
  ["quit", "Quit anyway", ({ host }) => host.application.quit()],
  ["close the window", "Close anyway", ({ window }) => window.requestClose()],
])(
  "a page whose draft cannot be kept lets the user %s only when he says so",
  async (_, label, end) => {
    const desktop = await new TestDesktop(createTestFolder()).run();
    const { dialogs, application } = desktop.host;
    desktop.active.draft = createDraft({ workspaceId: "" });
    end(desktop);
    await desktop.until(() => dialogs.messages.length === 1);
    await desktop.host.settle();
    expect(dialogs.messages).toMatchObject([
      { detail: expect.stringMatching(/^Invalid draft checkpoint/), buttons: ["Keep open", label] },
    ]);
    expect([application.hasQuit, desktop.window.isVisible]).toEqual([false, true]);
    dialogs.answerMessage = () => 1;
    end(desktop);
    await desktop.until(() => application.hasQuit);
  },
);

test("a tab that cannot save closes when the user says so, also on a full disk", async () => {
  const profile = createTestFolder();
  const desktop = await new TestDesktop(profile).run();
  await desktop.shell!.runtime.newTab();
  const { id, runtime } = { id: desktop.active.id, runtime: desktop.shell!.runtime };
  desktop.active.draft = createDraft();
  symlinkSync("/dev/full", join(profile, "session/index.json.tmp"));
  expect(await runtime.requestClose([id])).toBe("done");
  expect(desktop.model.tabs).toHaveLength(2);
  desktop.host.dialogs.answerMessage = () => 1;
  await runtime.requestClose([id]);
  expect(desktop.model.tabs).toHaveLength(1);
});

test("what a full disk does not take is told once, and nobody quits without knowing", async () => {
  const profile = createTestFolder();
  const desktop = await new TestDesktop(profile).run();
  const { application, dialogs, unwritten } = desktop.host;
  const told: (string | null)[] = [];
  desktop.active.runtime.onSaving((problem) => told.push(problem));
  const full = ["theme.tmp", "session/index.json.tmp"].map((name) => join(profile, name));
  for (const path of full) symlinkSync("/dev/full", path);
  desktop.shell!.runtime.publishPreferences({ theme: "dark" }, "/");
  for (let time = 0; time < 2; time++) {
    await expect(desktop.active.save({})).rejects.toThrow("The disk is full");
  }
  expect(told).toEqual([
    expect.stringMatching(/^The newest changes.*The disk is full/),
    expect.stringMatching(/^Unable to save the local draft.*The disk is full/),
  ]);

  rmSync(full[1]!);
  await desktop.active.save({});
  application.quit();
  await desktop.until(() => dialogs.messages.length === 1);
  expect(dialogs.messages[0]!.detail).toMatch(/^The disk is full/);
  expect([application.hasQuit, told.length]).toEqual([false, 2]);

  rmSync(full[0]!);
  await unwritten.repeat();
  expect(told.slice(2)).toEqual([null]);
  expect(readFileSync(join(profile, "theme"), "utf8")).toBe("dark");
});

test("an end that the system wants waits for nobody", async () => {
  const desktop = await new TestDesktop(createTestFolder()).run();
  desktop.active.draft = createDraft({ workspaceId: "" });
  desktop.host.dialogs.answerFile = () => new Promise(() => {});
  const saving = desktop.active.runtime.exportWorkspace(createContent());
  await desktop.until(() => desktop.host.dialogs.fileDialogs.length);
  desktop.host.application.quit(true);
  await desktop.until(() => desktop.host.application.hasQuit);
  await saving;
});

test("an unreadable session is set aside, and the user is told where", async () => {
  const profile = createTestFolder();
  mkdirSync(join(profile, "session/drafts"), { recursive: true });
  vi.spyOn(console, "warn").mockReturnValue();
  const desktop = await new TestDesktop(profile).run();
  expect(desktop.model.tabs).toHaveLength(1);
  expect(desktop.host.dialogs.messages).toMatchObject([
    {
      message: "SieveLab opened with a recovery notice",
      detail: expect.stringContaining(join(profile, "session.unreadable-")),
    },
  ]);
});

test("a tab that kept two starts from coming up waits until the user selects it", async () => {
  const profile = createTestFolder();
  const first = await new TestDesktop(profile).run();
  await first.active.save({ workspace: createContent({ regex: "huge" }) });
  const { id } = first.active;
  await first.quit();

  const note = join(profile, "session/opening");
  // The first of them may have ended with the computer's power.
  for (const _ of ["first", "second"]) {
    const failing = new TestDesktop(profile);
    failing.startTab = () => {};
    const running = failing.run();
    await failing.until(() => existsSync(note) && failing.tabs.has(id));
    const text = readFileSync(note, "utf8");
    // The user waits no longer, but has not waited long.
    await failing.quit();
    await running;
    expect(existsSync(note)).toBe(false);
    writeFileSync(note, text);
  }

  const third = await new TestDesktop(profile).run();
  await third.until(() => third.host.dialogs.messages.length);
  expect(third.host.dialogs.messages).toMatchObject([{ detail: expect.stringMatching(/select/) }]);
  expect(third.model.tabs).toHaveLength(2);
  expect(third.model.activeId).not.toBe(id);
  await third.shell!.runtime.selectWorkspace(id);
  expect(third.active.handoff?.tab.workspace?.regex).toBe("huge");
  await third.quit();
  expect((await new TestDesktop(profile).run()).model.activeId).toBe(id);
});

test("a start without a place for drafts says so and ends", async () => {
  const profile = createTestFolder();
  writeFileSync(join(profile, "file"), "");
  const desktop = await new TestDesktop(join(profile, "file")).run();
  expect(desktop.host.dialogs.errors).toMatchObject([
    { title: "Unable to start SieveLab", text: expect.stringContaining("Check free space") },
  ]);
  expect(desktop.host.application.hasQuit).toBe(true);
});

test("a profile that cannot be used is told in a sentence, and the program ends", async () => {
  const profile = createTestFolder();
  const { host } = new TestDesktop(profile);
  host.application.requestSingleInstance = () => Promise.reject(new Error("EROFS"));
  await runDesktop(host, "/pages");
  expect(host.dialogs.errors).toEqual([
    expect.objectContaining({ text: expect.stringMatching(/^SieveLab cannot open .*\n/) }),
  ]);
  expect(host.application.hasQuit).toBe(true);
});
