/*
 * Most tests run a TestDesktop in a fresh folder, change its state through the runtimes of the
 * tab's page and the shell page, and then read or click the items of the host's menu bar. The
 * tests of the jump list and of the language call the menu functions directly, with recent
 * documents of their own. Within a test the order of steps matters, as each expectation builds on
 * the state that the steps before it left behind.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { type JumpListCategory, UnwrittenFiles } from "@sievelab/desktop-host";
import { updateTranslations } from "@sievelab/translations";
import { expect, onTestFinished, test } from "vitest";
import { RecentDocuments } from "../files/recent-documents.ts";
import { createTestFolder, idleStatus, TestDesktop } from "../test-support/test-desktop.ts";
import { changeNativeLanguage } from "./native-language.ts";
import { createOpenMenus } from "./open-menus.ts";
import { prepareWindowsJumpList, publishWindowsJumpList } from "./windows-jump-list.ts";

const open = () => new TestDesktop(createTestFolder()).run();
const item = (desktop: TestDesktop, id: string) => desktop.host.menus.bar!.find(id)!;
const enabled = (desktop: TestDesktop, ids: string[]) =>
  ids.filter((id) => item(desktop, id).enabled);

/**
 * The filter in enabled keeps this order, so the expected lists must follow it rather than the
 * order of the menu bar.
 */
const ids = ["new-tab", "close", "next-tab", "find", "save", "export", "show-settings", "sign-out"];

test("items are enabled while their command can be carried out", async () => {
  const desktop = await open();
  const { runtime } = desktop.shell!;
  expect(enabled(desktop, ids)).toEqual([
    "new-tab",
    "close",
    "find",
    "save",
    "export",
    "show-settings",
  ]);
  await runtime.newTab();
  expect(enabled(desktop, ids)).toContain("next-tab");
  // This status belongs to the second tab, which is now in front. It takes away "find" and "save"
  // but leaves "export", which depends on canExport alone.
  desktop.active.runtime.publishWorkspace({ ...idleStatus, canSave: false, canFind: false });
  expect(enabled(desktop, ids)).toEqual([
    "new-tab",
    "close",
    "next-tab",
    "export",
    "show-settings",
  ]);
  // Under an overlay readState gives no workspace, so "show-settings" goes. "export" stays because
  // it reads the status, which is kept while the shell page lies over the tab.
  runtime.setShellLayout(40, "overlay");
  expect(enabled(desktop, ids)).toEqual(["new-tab", "close", "next-tab", "export"]);
  // A modal layer makes canOpen false, and with it the tab commands, saving and exporting.
  runtime.setShellLayout(40, "modal");
  expect(enabled(desktop, ids)).toEqual([]);
});

test("a tab can be saved, also when it comes after one that cannot", async () => {
  const desktop = await open();
  const { runtime } = desktop.shell!;
  const unsavable = desktop.model.activeId!;
  desktop.active.runtime.publishWorkspace({ ...idleStatus, canSave: false });
  await runtime.newTab();
  // The new tab has a status of its own, so the refusal published by the first tab must not carry
  // over.
  expect(enabled(desktop, ids)).toContain("save");
  const savable = desktop.model.activeId!;
  await runtime.selectWorkspace(unsavable);
  expect(enabled(desktop, ids)).not.toContain("save");
  await runtime.selectWorkspace(savable);
  expect(enabled(desktop, ids)).toContain("save");
});

test("the menus' commands reach the page that carries them out", async () => {
  const desktop = await open();
  // All listeners write to one list, which checks the order as well. The "tab: " prefix shows that
  // closing was heard by the shell page and not by the tab's page.
  const heard: string[] = [];
  desktop.active.runtime.onWorkspaceAction((action) => heard.push(action));
  desktop.shell!.runtime.onTabCommand((command) => heard.push(`tab: ${command}`));
  desktop.shell!.runtime.onShowLicenses(() => heard.push("licences"));
  for (const id of ["save-as", "find-next", "toggle-left", "close", "third-party-licenses"]) {
    item(desktop, id).click();
  }
  expect(heard).toEqual(["save-as", "find-next", "toggle-left", "tab: close", "licences"]);
  const first = desktop.model.activeId;
  // A click gives nothing to await, so the test waits for the active tab to change. With two tabs,
  // "next-tab" then leads from the new one back to the first.
  item(desktop, "new-tab").click();
  await desktop.until(() => desktop.model.activeId !== first);
  item(desktop, "next-tab").click();
  await desktop.until(() => desktop.model.activeId === first);
});

test("the panels' keys can be switched off, and recent files open from the menu", async () => {
  const desktop = await open();
  expect(item(desktop, "open-recent").enabled).toBe(false);
  expect(item(desktop, "toggle-left").accelerator).toBeNull();
  // The language is already English, so only the panels' keys change. The menu bar is built anew,
  // which is why the item is looked up again instead of being kept in a variable.
  desktop.shell!.runtime.configureMenu("ENGLISH", true);
  expect(item(desktop, "toggle-left").accelerator).toBe("CmdOrCtrl+B");
  const path = join(createTestFolder(), "notes.txt");
  writeFileSync(path, "");
  desktop.host.application.startAgain([path]);
  await desktop.until(() => item(desktop, "open-recent").enabled);
  const entries = item(desktop, "open-recent").submenu!.items.map(({ label }) => label);
  // The empty label is the separator. There is no heading for workspaces, since the File menu
  // leaves out kinds without entries.
  expect(entries).toEqual(["Recent Files", "notes.txt", "", "Clear Recent Files"]);
  item(desktop, "clear-recent-file").click();
  expect(item(desktop, "open-recent").enabled).toBe(false);
});

// Each row gives the files, the workspaces and the entries shown of each, for 10 slots. Files get
// the larger of 5 and what the workspaces leave: 10 - 3 = 7 in the first row, 5 in the second. In
// the third row only 2 files exist, so 8 slots go to workspaces.
test.each([
  [20, 3, 7, 3],
  [20, 8, 5, 5],
  [2, 20, 2, 8],
])("%i files and %i workspaces share the jump list", (files, workspaces, ...shown) => {
  const documents = new RecentDocuments(
    createTestFolder(),
    "linux",
    new UnwrittenFiles(),
    () => {},
  );
  // Counting down adds number 1 last, which puts it at the head of the list, where the last
  // expectation looks for it.
  for (let number = files; number > 0; number--) documents.add("file", `/${number}`);
  for (let number = workspaces; number > 0; number--) documents.add("workspace", `/${number}.svlb`);
  let published: readonly JumpListCategory[] = [];
  const { application } = new TestDesktop("").host;
  // The host's application is copied with a jump list and as packaged, because
  // prepareWindowsJumpList gives null without either.
  const windows = {
    ...application,
    isPackaged: true,
    jumpList: {
      // Only arguments in quotes count as paths, so "new-tab" is passed over, and "/none" matches
      // no document. The counts below therefore stay untouched.
      readSettings: () => ({ slots: 10, removedArguments: ['"/none"', "new-tab"] }),
      publish: (categories: readonly JumpListCategory[]) => {
        published = categories;
      },
    },
  } as unknown as typeof application;
  // The removed documents must be forgotten before createOpenMenus reads the entries, or they
  // would be published again.
  const slots = prepareWindowsJumpList(windows, documents)!;
  const { sections } = createOpenMenus(documents, "win32", () => {});
  publishWindowsJumpList(windows, slots, sections);
  // The last category holds the three commands that open something new, which take none of the 10
  // slots.
  expect(published.map(({ tasks }) => tasks.length)).toEqual([...shown, 3]);
  expect(published[0]?.tasks[0]).toEqual({ title: "1", arguments: '"/1"' });
});

test("the menus speak the language of the settings, or stay as they are", () => {
  // Language and texts are module state and would leak into other tests. The texts are cleared
  // separately because changeNativeLanguage returns early when English is already current.
  onTestFinished(() => {
    changeNativeLanguage("ENGLISH", "");
    updateTranslations({});
  });
  const folder = createTestFolder();
  // The failed read must leave the current language unchanged, otherwise the second switch to
  // German below would return early.
  expect(() => changeNativeLanguage("GERMAN", folder)).toThrow("no such file");
  mkdirSync(join(folder, "static"));
  const manifest = { "assets/german.json?url": "static/german-1.json" };
  writeFileSync(join(folder, "static/manifest.json"), JSON.stringify(manifest));
  writeFileSync(join(folder, "static/german-1.json"), JSON.stringify({ "New Tab": "Neuer Tab" }));
  const documents = new RecentDocuments(folder, "linux", new UnwrittenFiles(), () => {});
  // Labels are translated while the menus are built, so each call builds them again.
  const getLabel = () => createOpenMenus(documents, "linux", () => {}).actions[0];
  expect(getLabel()).toMatchObject({ label: "New Tab" });
  changeNativeLanguage("GERMAN", folder);
  // An unknown language is ignored, so the German texts stay.
  changeNativeLanguage("KLINGON", folder);
  expect(getLabel()).toMatchObject({ label: "Neuer Tab" });
});
