/*
 * Runs the desktop application on a test host and checks how its window handles tabs, focus,
 * reloads, crashes, links, theme and permissions. Each test starts a `TestDesktop`, calls
 * `runtime` methods in the place of the pages, and then reads the tab model, the window's views
 * and what the host recorded. Tests about timing replace a hook such as `startTab`, `finishKeys`
 * or `answerMessage`, so that a step stays pending until the test lets it go on. Much of the work
 * goes on after a call returns, so `until` or `settle` has to come before an expectation that
 * depends on it.
 */
import { readdirSync, writeFileSync } from "node:fs";
import type { ContextMenuRequest } from "@sievelab/desktop-host";
import { expect, test } from "vitest";
import { createDeferred } from "../app/deferred.ts";
import { createContent } from "../test-support/drafts.ts";
import { createTestFolder, idleStatus, TestDesktop } from "../test-support/test-desktop.ts";

/**
 * A new folder for each call keeps saved tabs of one test out of the next. Tests about a second
 * start make the folder themselves and pass it twice.
 */
const open = () => new TestDesktop(createTestFolder()).run();
/**
 * Keeps the order of sending, so comparing the whole list also shows that nothing else went out on
 * that channel.
 */
const sentTo = (page: { sent: { channel: string; value: unknown }[] }, channel: string) =>
  page.sent.filter((message) => message.channel === channel).map(({ value }) => value);

test("of two tabs chosen quickly the newer one is shown; the older one is ready later", async () => {
  const desktop = await open();
  const { runtime } = desktop.shell!;
  await runtime.newTab();
  await runtime.newTab();
  const ids = desktop.model.tabs.map((tab) => tab.id);
  // The reload ends the pages of all three tabs, and the last one, which was active, opens again.
  // The other two have no page now, so choosing them has to start one.
  await runtime.reload();
  await desktop.until(() => desktop.model.activeId === ids[2]);

  const waiting: (() => void)[] = [];
  const start = desktop.startTab;
  // Holds back each start, so that both choices are under way before either page is ready.
  desktop.startTab = (tab) => waiting.push(() => start(tab));
  const first = desktop.shell!.runtime.selectWorkspace(ids[0]!);
  await desktop.until(() => waiting.length === 1);
  expect(desktop.model.tabs[0]).toMatchObject({ isLoading: true });
  const second = desktop.shell!.runtime.selectWorkspace(ids[1]!);
  await desktop.until(() => waiting.length === 2);
  // The older choice gets ready first here, and still must not take the view from the newer one.
  for (const startNow of waiting) startNow();
  await Promise.all([first, second]);
  expect(desktop.model.activeId).toBe(ids[1]);
  await desktop.shell!.runtime.selectWorkspace(ids[0]!);
  expect(desktop.model.activeId).toBe(ids[0]);
  // The older tab finished starting out of sight, so choosing it again shows its page and starts
  // no third one.
  expect(waiting).toHaveLength(2);
  const shown = desktop.window.views.filter((view) => view.isVisible).map((view) => view.page);
  expect(shown).toEqual([desktop.shell!.page, desktop.active.page]);
});

test("while a tab still gets what was typed for it, the one that is clicked last is marked, and shown then", async () => {
  const desktop = await open();
  const { runtime } = desktop.shell!;
  await runtime.newTab();
  const [first, second] = desktop.model.tabs.map(({ id }) => id);
  const keys = createDeferred();
  // Both clicks wait on this one promise, which keeps the first change of tabs unfinished when the
  // second click comes.
  desktop.window.finishKeys = () => keys.promise;
  const clicks = [runtime.selectWorkspace(first!)];
  await desktop.until(() => desktop.model.activeId === first);
  clicks.push(runtime.selectWorkspace(second!));
  // The model prefers the chosen tab to the one in view, so the mark moves while the keys are
  // still pending.
  await desktop.until(() => desktop.model.activeId === second);
  keys.resolve();
  await Promise.all(clicks);
  expect(desktop.model.activeId).toBe(second);
  // `activeId` can run ahead of the view, so the visibility of the page itself is checked too.
  const isInView = desktop.window.views.find(({ page }) => page === desktop.active.page)?.isVisible;
  expect(isInView).toBe(true);
});

test("a tab that the shell page covered by itself gets the focus back each time", async () => {
  const desktop = await open();
  const { page, runtime } = desktop.shell!;
  // The second round fails if giving the focus back works once and uses up what it depends on.
  for (const _ of ["once", "again"]) {
    runtime.setShellLayout(40, "modal");
    await desktop.until(() => page.hasFocus);
    runtime.setShellLayout(40, "workspace");
    await desktop.until(() => desktop.active.page.hasFocus);
  }
});

test("while a tab is on its way, the one before gets neither keys nor clicks, and a dialog its keys", async () => {
  const desktop = await open();
  const { active, shell, window } = desktop;
  const view = window.views.find(({ page }) => page === active.page)!;
  let failStart: (() => void) | undefined;
  // The new page reports nothing until `failStart` is called, so the tab stays on its way for as
  // long as the test needs.
  desktop.startTab = ({ runtime }) => {
    failStart = () => runtime.workspaceStarted(false);
  };
  const opening = shell!.runtime.newTab();
  await desktop.until(() => !view.isClickable);
  expect([active.page.hasFocus, shell!.page.hasFocus]).toEqual([false, false]);
  shell!.runtime.setShellLayout(40, "modal");
  await desktop.until(() => shell!.page.hasFocus);
  // When the dialog goes, the shell page must lose the focus, but the earlier tab must not get it,
  // because the new tab is still awaited.
  shell!.runtime.setShellLayout(40, "workspace");
  await desktop.until(() => !shell!.page.hasFocus);
  expect(active.page.hasFocus).toBe(false);
  // The earlier tab stops taking clicks before the new page need have started, so `failStart` may
  // not be set yet.
  await desktop.until(() => failStart);
  failStart!();
  await expect(opening).rejects.toThrow();
  // After the failure nothing is awaited, and the earlier tab is usable again without another
  // click.
  expect([view.isClickable, active.page.hasFocus]).toEqual([true, true]);
});

test("a tab that cannot start leaves the shown one, and its error reaches the tab strip", async () => {
  const desktop = await open();
  const shown = desktop.model.activeId;
  desktop.startTab = ({ runtime }) => runtime.workspaceStarted(false);
  await expect(desktop.shell!.runtime.newTab()).rejects.toThrow(
    "The workspace did not finish opening.",
  );
  expect(desktop.model.activeId).toBe(shown);
  // The tab that failed stays in the list, though it was not shown.
  expect(desktop.model.tabs).toHaveLength(2);
});

test("a saved tab whose draft is damaged stays, and a new tab opens beside it", async () => {
  const profile = createTestFolder();
  const first = await new TestDesktop(profile).run();
  await first.active.save({});
  await first.quit();
  const drafts = `${profile}/session/drafts`;
  // This is still valid JSON, so reading succeeds and it is the check of the workspace that fails.
  for (const name of readdirSync(drafts)) writeFileSync(`${drafts}/${name}`, "{}");
  const second = await new TestDesktop(profile).run();
  await second.until(() => second.model.tabs.length === 2);
  // An array in `toMatchObject` must match in length, so this also proves that there was one error
  // and not one for each attempt.
  expect(second.host.dialogs.errors).toMatchObject([
    { text: expect.stringMatching(/^The saved draft contains an invalid workspace\.\n\n.*drafts/) },
  ]);
});

test("a page waits for the next tab, and takes its workspace only then", async () => {
  const desktop = await open();
  // Finds the page by exclusion: a view of the window that belongs neither to the shell page nor
  // to a known tab.
  const findSpare = () => {
    const shown = [desktop.shell!, ...desktop.tabs.values()].map(({ page }) => page);
    return desktop.window.views.find(({ page }) => !shown.includes(page));
  };
  await desktop.until(findSpare);
  const { page, isVisible } = findSpare()!;
  expect([isVisible, desktop.model.tabs.length]).toEqual([false, 1]);
  await desktop.shell!.runtime.newTab();
  // The same page object now serves the tab. Its hand-off names the new tab, which did not exist
  // when the page was made.
  expect(desktop.active.page).toBe(page);
  expect(desktop.active.handoff?.workspaceId).toBe(desktop.model.activeId);

  // Nobody misses a page that he never saw, and none may hold up the end.
  await desktop.until(findSpare);
  // `recover` drops a spare page before its first `await` and returns ahead of the question, so
  // the next line can look at once and no dialog appears.
  findSpare()!.page.crash();
  expect(findSpare()).toBeUndefined();
  expect(desktop.host.dialogs.messages).toEqual([]);
});

test("closing tabs asks only for unsaved changes and shows the neighbour", async () => {
  const desktop = await open();
  const { runtime } = desktop.shell!;
  await runtime.newTab();
  await runtime.newTab();
  const [a, b, c] = desktop.model.tabs.map((tab) => tab.id);
  await runtime.selectWorkspace(b!);
  await desktop.active.save({ isDirty: true });
  // `requestClose` first has the page hand over its changes and then looks at `isDirty`, so the
  // tab is still there while the answer is open.
  expect(await runtime.requestClose([b!])).toBe("needs-confirmation");
  expect(desktop.model.tabs).toHaveLength(3);
  await runtime.confirmClose([b!]);
  // Of a, b and c, closing b shows c to its right; closing c, the last, then falls back to a on
  // the left.
  expect(desktop.model.activeId).toBe(c);
  expect(await runtime.requestClose([c!])).toBe("done");
  expect(desktop.model.activeId).toBe(a);
  await runtime.requestClose([a!]);
  // Closing the last tab leaves the selection empty, and `restore` opens another, so the count
  // stays at one under a new id.
  expect(desktop.model.tabs).toHaveLength(1);
  expect(desktop.model.activeId).not.toBe(a);
});

test("a reload keeps the tabs and their newest drafts", async () => {
  const desktop = await open();
  const { id } = desktop.active;
  await desktop.active.save({ workspace: createContent({ regex: "kept" }) });
  // Two requests at once: while one `WindowLoading.reload` runs, a further call returns early, so
  // the pages are cleared once.
  await Promise.all([desktop.active.runtime.reload(), desktop.shell!.runtime.reload()]);
  await desktop.until(() => desktop.model.activeId === id);
  expect(desktop.active.handoff?.tab.workspace?.regex).toBe("kept");
  // The window is disabled while drafts are saved and must be enabled again at the end.
  expect(desktop.window.isEnabled).toBe(true);
});

test("a tab's page that loads by itself once more is replaced from its draft", async () => {
  const desktop = await open();
  const before = desktop.active;
  await before.save({ workspace: createContent({ regex: "kept" }) });
  // A second load in the same page, whose hand-off has already been taken.
  await before.page.load("svlb://editor/");
  // Between the end of the old page and the start of the new one there may be no active tab, hence
  // the first condition.
  await desktop.until(() => desktop.active && desktop.active !== before);
  expect(desktop.active.handoff?.tab.workspace?.regex).toBe("kept");
  expect(before.page.isDestroyed).toBe(true);
});

test("pages that crash together raise one question, and a reload brings them back", async () => {
  const desktop = await open();
  await desktop.active.save({ workspace: createContent({ regex: "kept" }) });
  const first = desktop.active;
  await desktop.shell!.runtime.newTab();
  const second = desktop.active;
  let answer = (_button: number) => {};
  // The question stays unanswered, so the second crash arrives while the first is still being
  // dealt with.
  desktop.host.dialogs.answerMessage = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  first.page.crash();
  second.page.crash();
  await desktop.host.settle();
  expect(desktop.host.dialogs.messages).toHaveLength(1);
  // Both pages were discarded, so no tab is in view, although both remain in the list.
  expect(desktop.model.activeId).toBeNull();
  answer(1);
  await desktop.until(() => desktop.model.activeId === second.id);
  // The reload starts a page for the active tab; the other gets its page, and its kept draft, when
  // it is chosen.
  await desktop.shell!.runtime.selectWorkspace(first.id);
  expect(desktop.active.handoff?.tab.workspace?.regex).toBe("kept");
});

// `tabs` is the count afterwards, one unless given; `opened` lists what went to the system's
// program.
test.each<[string, string, { tabs?: number; opened: string[] }]>([
  ["a link of the application", "svlb://editor/r/abc123", { tabs: 2, opened: [] }],
  ["a link to the backend's site", "http://127.0.0.1:47474/r/abc123", { tabs: 2, opened: [] }],
  ["an outside link", "http://elsewhere.example/", { opened: ["http://elsewhere.example/"] }],
  ["a mail link", "mailto:a@b.example", { opened: ["mailto:a@b.example"] }],
  ["a file", "file:///etc/passwd", { opened: [] }],
  ["a script", "javascript:alert(1)", { opened: [] }],
  ["a link with a password", "https://a:b@elsewhere.example/", { opened: [] }],
])("%s in a new window", async (_, address, { tabs = 1, opened }) => {
  const desktop = await open();
  // No row gets a window from the page's own request. The application follows the link itself or
  // drops it.
  expect(desktop.active.page.openWindow(address)).toBeNull();
  await desktop.until(() => desktop.model.tabs.length === tabs);
  expect(desktop.host.system.opened).toEqual(opened);
});

test("a page never leaves its address by itself", async () => {
  const desktop = await open();
  const { page } = desktop.active;
  expect(page.startNavigation("http://127.0.0.1:47474/library?x=1")).toBe(false);
  expect(page.startNavigation("https://elsewhere.example/")).toBe(false);
  await desktop.host.settle();
  // An address of the backend's site is turned into the editor's own, with path and query kept,
  // and sent to the page as a message.
  expect(sentTo(page, "desktop:navigate")).toEqual(["svlb://editor/library?x=1"]);
  expect(desktop.host.system.opened).toEqual(["https://elsewhere.example/"]);
});

test("a page cannot open outside links by itself", async () => {
  const desktop = await open();
  // `openLink` asks the page whether it is in use before it opens a tab or an outside address.
  desktop.host.isInUse = false;
  desktop.active.page.openWindow("https://elsewhere.example/");
  desktop.active.page.startNavigation("https://elsewhere.example/");
  await desktop.host.settle();
  expect(desktop.host.system.opened).toEqual([]);
});

test("links from outside open only what is encrypted", async () => {
  const desktop = await open();
  const link = (url: string) => `sievelab://open?url=${encodeURIComponent(url)}`;
  desktop.host.application.startAgain([
    link("http://elsewhere.example/"),
    link("https://elsewhere.example/"),
    link("file:///etc/passwd"),
  ]);
  await desktop.host.settle();
  // The unencrypted link is refused here, though the same address opens when a page asks for it,
  // as in the table above.
  expect(desktop.host.system.opened).toEqual(["https://elsewhere.example/"]);
});

test("only the header's tooltips get a window, and it goes when the window moves", async () => {
  const desktop = await open();
  const { page } = desktop.shell!;
  page.zoomFactor = 1.25;
  // Name and page must both fit: a tab's page is refused with the right name, and the shell page
  // with another one.
  expect(desktop.active.page.openWindow("about:blank", "svlb-toolbar-tooltip")).toBeNull();
  expect(page.openWindow("about:blank", "another")).toBeNull();
  const tooltip = page.openWindow("about:blank", "svlb-toolbar-tooltip");
  expect(tooltip?.height).toBe(160);
  desktop.window.move();
  expect(tooltip?.isDestroyed).toBe(true);
});

test("the tabs lie beneath the header, and the shell page above them when it must", async () => {
  const desktop = await open();
  const { shell, active, window } = desktop;
  // Views are listed from back to front, so the last one lies on top.
  const order = () => window.views.map(({ page }) => (page === shell!.page ? "shell" : "tab"));
  const tabView = window.views.find(({ page }) => page === active.page)!;
  shell!.page.zoomFactor = 1.25;
  shell!.runtime.setShellLayout(41.6, "workspace");
  expect(order()).toEqual(["shell", "tab"]);
  // The header's height is scaled by the zoom: 41.6 × 1.25 = 52, which leaves 900 − 52 = 848 for
  // the tab.
  expect(tabView.bounds).toEqual({ x: 0, y: 52, width: 1440, height: 848 });
  expect(active.page.hasFocus).toBe(true);
  shell!.runtime.setShellLayout(41.6, "overlay");
  expect(order()).toEqual(["tab", "shell"]);
  expect(shell!.page.hasFocus).toBe(true);
  // A height that is no number or is negative voids the whole message; otherwise the "workspace"
  // layer would put the tab on top again.
  shell!.runtime.setShellLayout(Number.NaN, "workspace");
  shell!.runtime.setShellLayout(-5, "overlay");
  expect(order()).toEqual(["tab", "shell"]);
  // The window is now lower than the header of 52, so the tab gets the whole area instead of a
  // negative height.
  window.resize({ width: 900, height: 20 });
  expect(tabView.bounds).toEqual({ x: 0, y: 0, width: 900, height: 20 });
});

test("the theme of the settings reaches every page", async () => {
  const desktop = await open();
  desktop.host.theme.setSystemDark(true);
  desktop.shell!.runtime.publishPreferences({ theme: "light" }, "/substitution");
  // Every plain object inherits this name, so a theme looked up by key alone would seem to exist.
  // The theme stays light.
  desktop.shell!.runtime.publishPreferences({ theme: "constructor" }, "/substitution");
  for (const { page } of [desktop.shell!, desktop.active]) {
    expect(sentTo(page, "desktop:theme")).toEqual(["dark", "light"]);
  }
  // The settings themselves go out both times, even with a theme that is not known.
  expect(sentTo(desktop.active.page, "desktop:preferences")).toHaveLength(2);
  await desktop.shell!.runtime.newTab();
  expect(desktop.active.page.address).toBe("svlb://editor/substitution");
  expect(desktop.active.handoff?.preferences).toEqual({ theme: "constructor" });
});

test("the next start has the chosen theme from its first moment on", async () => {
  const profile = createTestFolder();
  const first = await new TestDesktop(profile).run();
  first.shell!.runtime.publishPreferences({ theme: "dark" }, "/");
  await first.quit();
  const second = await new TestDesktop(profile).run();
  // Nothing has published settings in this second run, so the theme can only come from the
  // profile.
  expect(second.shell!.runtime.bootstrap.theme).toBe("dark");
});

test("back and forward move only the active tab, and never before its first page", async () => {
  const desktop = await open();
  const { page, runtime } = desktop.active;
  const shell = desktop.shell!.runtime;
  expect(desktop.model.activeStatus).toMatchObject({ canGoBack: false, canGoForward: false });
  page.moveWithin("svlb://editor/library");
  expect(desktop.model.activeStatus).toMatchObject({ canGoBack: true });
  shell.workspaceAction("back");
  expect(page.address).toBe("svlb://editor/");
  // There is a page to go forward to, but the status now reports an open dialog, so the address
  // must not change.
  runtime.publishWorkspace({ ...idleStatus, modalOpen: true });
  shell.workspaceAction("forward");
  expect(page.address).toBe("svlb://editor/");
  shell.workspaceAction("save");
  shell.workspaceAction("toggle-left");
  // With this status "save" is held back, while "toggle-left" still reaches the page.
  expect(sentTo(page, "desktop:workspace-action")).toEqual(["toggle-left"]);
});

test("pages may write texts to the clipboard and nothing else", async () => {
  const { active, shell } = await open();
  const write = "clipboard-sanitized-write";
  expect(active.page.askPermission(write)).toBe(true);
  expect(shell!.page.askPermission(write)).toBe(true);
  expect(active.page.askPermission("clipboard-read")).toBe(false);
  // From here on, each request differs in one point from the one that was allowed: the frame, the
  // address or the page.
  expect(active.page.askPermission(write, { isMainFrame: false })).toBe(false);
  expect(active.page.askPermission(write, { address: "https://elsewhere.example/" })).toBe(false);
  expect(active.page.askPermission(write, { page: null })).toBe(false);
});

// A null stands for no menu at all. The text field lists its commands even where `can` is false
// for each.
test.each<[string, Partial<ContextMenuRequest>, string[] | null, string?]>([
  ["nothing selected", {}, null],
  ["a selection", { selectionText: "x", can: all(true) }, ["Copy"]],
  ["a text field", { isEditable: true, can: all(false) }, ["Cut", "Copy", "Paste", "Select All"]],
  [
    "a link outside",
    { linkAddress: "https://elsewhere.example/" },
    ["Copy link"],
    "https://elsewhere.example/",
  ],
  [
    "a link inside",
    { linkAddress: "svlb://editor/r/abc123", selectionText: "x", can: all(true) },
    ["Copy", "", "Open in new tab", "Copy link"],
    "http://127.0.0.1:47474/r/abc123",
  ],
])("the context menu of %s", async (_, request, labels, copied = "") => {
  const desktop = await open();
  const menu = desktop.active.page.requestContextMenu(request);
  expect(menu?.items.map((item) => item.label) ?? null).toEqual(labels);
  // In the rows with a link the last item copies it; a link inside is copied as an address of the
  // backend's site.
  menu?.items.at(-1)?.click();
  expect(desktop.host.clipboard.text).toBe(copied);
});

/**
 * Has to be a function declaration: the table above calls it while the module loads, before this
 * line is reached.
 */
function all(value: boolean) {
  return { cut: value, copy: value, paste: value, selectAll: value };
}
