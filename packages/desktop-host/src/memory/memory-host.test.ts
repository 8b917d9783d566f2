/*
 * Exercises the in-memory host through the same calls that a test of the shell would make. Each
 * test builds its own `MemoryHost`, so no handlers, windows or history carry over. The tests then
 * play both sides: they register the shell's listeners and handlers, act as the page or the user,
 * and compare what was recorded.
 */
import { expect, test } from "vitest";
import { LoadError } from "../desktop-host.ts";
import { MemoryHost } from "./memory-host.ts";

const windowOptions = { title: "", icon: null, width: 800, height: 600, minWidth: 0, minHeight: 0 };
const viewOptions = { developerTools: false };

function openPage(host: MemoryHost) {
  const window = host.createWindow(windowOptions);
  const view = host.createView(viewOptions);
  window.addView(view, "top");
  return { window, view, page: view.page };
}

test("a page and the shell exchange messages that name their sender", async () => {
  const host = new MemoryHost();
  const { page } = openPage(host);
  await page.load("svlb://editor/");
  host.messages.handleRequest("add", (sender, a, b) => [sender.address, Number(a) + Number(b)]);
  host.messages.handleSynchronous("who", (sender) => sender.isMainFrame);
  const bridge = page.speak();
  expect(await bridge.request("add", 1, 2)).toEqual(["svlb://editor/", 3]);
  expect(page.speak({ isMainFrame: false }).sendSynchronous("who")).toBe(false);
  // Plain objects inherit a member of this name, which must not pass for a registered handler.
  await expect(bridge.request("constructor")).rejects.toThrow("Nothing answers");

  const heard: unknown[] = [];
  bridge.listen("news", (value) => heard.push(value));
  // `toStrictEqual` tells a missing key from one that is undefined, so this proves that `dropped`
  // is gone on arrival.
  page.send("news", { kept: 1, dropped: undefined });
  expect(heard).toStrictEqual([{ kept: 1 }]);
});

test("the last closed window ends in a quit that the shell can hold back once", () => {
  const host = new MemoryHost();
  const { window, page } = openPage(host);
  let holds = true;
  host.application.on("allWindowsClosed", () => host.application.quit());
  host.application.on("beforeQuit", (event) => holds && event.cancel());
  const stop = window.on("closeRequested", (event) => event.cancel());
  window.requestClose();
  expect(window.isDestroyed).toBe(false);
  // With the listener gone, the second request destroys the window, which reports that all are
  // closed and so calls `quit`; `holds` stops it there.
  stop();
  window.requestClose();
  expect([window.isDestroyed, page.isDestroyed, host.application.hasQuit]).toEqual([
    true,
    true,
    false,
  ]);
  // A quit that was held back leaves nothing behind, so the next one runs in full.
  holds = false;
  host.application.quit();
  expect(host.application.hasQuit).toBe(true);
});

test("a load can be made to fail, or to end after its page", async () => {
  const host = new MemoryHost();
  const { page } = openPage(host);
  host.answerLoad = () => {
    throw new LoadError("No answer.", false);
  };
  await expect(page.load("svlb://editor/")).rejects.toThrow("No answer.");
  host.answerLoad = () => {};
  // The load still awaits `answerLoad` when `close` runs, so it finds its page destroyed once it
  // resumes.
  const load = page.load("svlb://editor/");
  page.close();
  await expect(load).rejects.toMatchObject({ aborted: true });
});

test("standard menus take in the shell's items, and only enabled items can be clicked", () => {
  const host = new MemoryHost();
  const clicked: string[] = [];
  const find = { id: "find", label: "Find…", click: () => clicked.push("find") };
  const menu = host.menus.create([{ type: "editMenu", after: [{ type: "separator" }, find] }]);
  menu.find("undo")?.click();
  const item = menu.find("find")!;
  item.enabled = false;
  item.click();
  expect(clicked).toEqual([]);
  item.enabled = true;
  item.click();
  expect([clicked, host.menus.commands]).toEqual([["find"], ["undo"]]);
});
