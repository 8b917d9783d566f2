/*
 * Drives a real browser through the test host, and checks keys, menus, message boxes, zoom,
 * tooltips, dropped files and closing as a user would meet them. One host, one window and the view
 * "a" serve the whole run, so each test takes its listeners off again where they would disturb the
 * next. What happens in the browser reaches the test late, which is why most results are polled
 * for. The last test closes the shared window and has to stay last.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import type { MenuItemOptions, TooltipWindow } from "../desktop-host.ts";
import { startTestHost, type TestHost, type TestView } from "./test-support/test-host.ts";

let tests: TestHost;
let a: TestView;
/**
 * The click handlers of item() fill this, and takeClicked() empties it, so that a later look does
 * not find old clicks.
 */
const clicked: string[] = [];

function item(id: string, accelerator?: string): MenuItemOptions {
  return { id, label: id, accelerator, click: () => clicked.push(id) };
}

/** The commands that were clicked since the last look. */
const takeClicked = () => clicked.splice(0);

beforeAll(async () => {
  tests = await startTestHost();
  tests.files.set("/", '<input value="one"><a href="/linked">link</a><p>text</p>');
  a = await tests.openView();
  const file = [
    item("new", "CmdOrCtrl+T"),
    item("off", "CmdOrCtrl+N"),
    { type: "separator" } as const,
  ];
  const recent = { label: "Recent", submenu: [item("first"), item("second")] };
  const menu = tests.host.menus.create([
    { type: "applicationMenu" },
    { label: "File", submenu: [...file, recent] },
    { type: "editMenu" },
    { label: "View", submenu: [{ type: "zoomIn" }, { type: "resetZoom" }] },
  ]);
  // The item keeps its accelerator but must not run: below, Control+n reaches the page's listeners
  // and adds nothing to the clicks.
  menu.find("off")!.enabled = false;
  tests.host.menus.setMenuBar(menu);
});
afterAll(() => tests.stop());

test("keys reach the page first, then the menu, and never the browser", async () => {
  const { keyboard } = tests.page;
  const pressed: string[] = [];
  const stop = a.view.page.on("keyPressed", ({ key, ctrl }) =>
    pressed.push(ctrl ? `ctrl ${key}` : key),
  );
  a.view.page.focus();
  await a.frame.focus("input");
  for (const key of ["Control+t", "Control+n", "F5", "Escape", "x"]) await keyboard.press(key);
  // The plain "x" is missing here because the page does not report it as a pressed key.
  await expect.poll(() => pressed).toEqual(["ctrl t", "ctrl n", "F5", "Escape"]);
  expect(takeClicked()).toEqual(["new"]);

  // The handle keeps the array alive in the page, so jsonValue() can read later what the listener
  // has put into it.
  const seen = await a.frame.evaluateHandle(() => {
    const prevented: boolean[] = [];
    document.addEventListener("keydown", (event) => {
      if (event.key !== "t") return;
      prevented.push(event.defaultPrevented);
      event.preventDefault();
      event.stopPropagation();
    });
    return prevented;
  });
  await keyboard.press("Control+t");
  await expect.poll(() => pressed).toHaveLength(5);
  // The listener found the key not yet prevented, then prevented it itself. The shell still heard
  // of it as the fifth key, but "new" was not clicked.
  expect([await seen.jsonValue(), takeClicked()]).toEqual([[false], []]);
  stop();
});

test("the menu bar works with the pointer and with keys, and gives the focus back", async () => {
  const { page } = tests;
  a.view.page.focus();
  await page.getByRole("menuitem", { name: "View" }).click();
  await page.getByRole("menuitem", { name: "Zoom In" }).waitFor();
  await page.getByRole("menuitem", { name: "File" }).hover();
  // Forced, since Playwright would otherwise wait for the disabled item to become enabled. The
  // click must neither run the item nor close the menu, as "Recent" is needed next.
  await page.getByRole("menuitem", { name: "off" }).click({ force: true });
  await page.getByRole("menuitem", { name: "Recent" }).click();
  await page.getByRole("menuitem", { name: "second" }).click();
  await expect.poll(() => takeClicked()).toEqual(["second"]);
  expect(await a.frame.evaluate(() => document.hasFocus())).toBe(true);

  await page.keyboard.press("F10");
  await page.getByRole("menuitem", { name: "Quit" }).waitFor();
  // Right goes from the application menu to File, Up wraps to its last item "Recent", Right enters
  // the submenu at "first" and Down goes on to "second".
  for (const key of ["ArrowRight", "ArrowUp", "ArrowRight", "ArrowDown"])
    await page.keyboard.press(key);
  // Left goes back to "Recent", so the first Enter opens the submenu anew and the second one
  // clicks "first". Had Left done nothing, the answer would be "second".
  await page.keyboard.press("ArrowLeft");
  await page.keyboard.press("Enter");
  await page.keyboard.press("Enter");
  await expect.poll(() => takeClicked()).toEqual(["first"]);
});

test("a right click shows the shell's menu, whose edit commands act on the page", async () => {
  const { page, host } = tests;
  const stop = a.view.page.on("contextMenuRequested", ({ isEditable, linkAddress, show }) => {
    // The label of the other item is the link's address, so finding the item by name also proves
    // which address the page reported.
    const items = isEditable
      ? [{ type: "cut" } as const, { type: "paste" } as const]
      : [item(linkAddress)];
    show(host.menus.create(items));
  });
  const value = () => a.frame.inputValue("input");
  await a.frame.fill("input", "one");
  await a.frame.locator("input").selectText();
  await a.frame.click("input", { button: "right" });
  await page.getByRole("menuitem", { name: "Cut" }).click();
  await expect.poll(() => value()).toBe("");
  await a.frame.click("input", { button: "right" });
  await page.getByRole("menuitem", { name: "Paste" }).click();
  await expect.poll(() => value()).toBe("one");
  // Takes back only the paste, which leaves the field empty as it was after the cut.
  a.view.page.undo();
  await expect.poll(() => value()).toBe("");

  await a.frame.click("a", { button: "right" });
  // The page's "/linked" arrives as a full address, resolved against the page's own.
  await page.getByRole("menuitem", { name: "svlb://editor/linked" }).click();
  await expect.poll(() => takeClicked()).toEqual(["svlb://editor/linked"]);
  stop();
});

test("a message box answers with the button, or with the one for Escape", async () => {
  const { page, host, window } = tests;
  const message = { message: "Really?", detail: "Yes\n\nor no", buttons: ["Keep", "Reload"] };
  const ask = () =>
    host.dialogs.showMessage(window, {
      type: "warning",
      ...message,
      defaultButton: 1,
      cancelButton: 0,
    });
  // Enter gives the default button 1, "Reload", and Escape gives the cancel button 0, "Keep".
  for (const [key, answer] of [
    ["Enter", 1],
    ["Escape", 0],
  ] as const) {
    const answered = ask();
    await page.getByRole("alertdialog").waitFor();
    await page.keyboard.press(key);
    expect(await answered).toBe(answer);
  }
  const answered = ask();
  // A click on the text must not take Enter away from the default button.
  await page.getByText("Really?").click();
  await page.keyboard.press("Enter");
  expect(await answered).toBe(1);

  // With -1 no button stands for Escape, so three of them leave the box open and only Enter
  // answers it.
  const insisting = host.dialogs.showMessage(window, {
    type: "warning",
    ...message,
    defaultButton: 1,
    cancelButton: -1,
  });
  await page.getByRole("alertdialog").waitFor();
  for (let count = 0; count < 3; count++) await page.keyboard.press("Escape");
  await page.keyboard.press("Enter");
  expect(await insisting).toBe(1);

  // Of two, the one beneath takes its key once the other is gone.
  const both = [ask(), ask()];
  // Both boxes have to be there before the first Enter, or the case of one beneath the other would
  // not be tested.
  await expect.poll(() => page.getByRole("alertdialog").count()).toBe(2);
  for (const _ of both) await page.keyboard.press("Enter");
  expect(await Promise.all(both)).toEqual([1, 1]);
});

test("a page beneath a message box cannot take its keys", async () => {
  const { page, host, window } = tests;
  const answered = host.dialogs.showMessage(window, {
    type: "warning",
    message: "Really?",
    buttons: ["Keep", "Reload"],
    defaultButton: 1,
    cancelButton: 0,
  });
  const button = page.getByRole("button", { name: "Reload" });
  await button.waitFor();
  // The field may have the focus already, and focus() would then change nothing; the blur makes it
  // a real attempt to get the keys.
  await a.frame.evaluate(() => {
    const field = document.querySelector("input");
    field?.blur();
    field?.focus();
  });
  // Polled, because the page may have the focus for a moment before it is taken back.
  await expect.poll(() => a.frame.evaluate(() => document.hasFocus())).toBe(false);
  await page.keyboard.press("Enter");
  expect(await answered).toBe(1);
});

test("theme and zoom reach the pages", async () => {
  const { theme } = tests.host;
  const isDark = () => a.frame.evaluate(() => matchMedia("(prefers-color-scheme: dark)").matches);
  const changed = vi.fn();
  theme.on("changed", changed);
  theme.setSource("dark");
  await expect.poll(() => isDark()).toBe(true);
  // The new source has to be announced once, not once for each page or window.
  expect([theme.shouldUseDark, changed.mock.calls.length]).toEqual([true, 1]);
  theme.setSource("system");
  // This expects a light colour scheme from the system on which the tests run.
  await expect.poll(() => isDark()).toBe(false);

  const width = await a.frame.evaluate(() => innerWidth);
  await tests.page.keyboard.press("Control+=");
  // Zooming in leaves the page fewer CSS pixels: a width of 800 becomes round(800 / 1.1) = 727.
  await expect.poll(() => a.frame.evaluate(() => innerWidth)).toBe(Math.round(width / 1.1));
  expect(a.view.page.zoomFactor).toBe(1.1);
  await tests.page.keyboard.press("Control+0");
  await expect.poll(() => a.frame.evaluate(() => innerWidth)).toBe(width);
});

test("a page draws its tooltips into a strip over all views", async () => {
  const { page } = tests;
  const { frame, view, load } = await tests.openView();
  const tooltips: TooltipWindow[] = [];
  view.page.on("tooltipOpened", (tooltip) => tooltips.push(tooltip));
  view.page.on("windowRequested", ({ frameName, allowTooltip }) => {
    if (frameName === "tooltip") allowTooltip({ height: 100 });
  });
  // A document with this header is isolated from others, yet its script must still be able to draw
  // into the strip.
  const isolation = { "document-isolation-policy": "isolate-and-require-corp" };
  tests.answer = async () =>
    new Response("<p>page", { headers: { "content-type": "text/html", ...isolation } });
  await load("svlb://editor/isolated");
  tests.answer = null;
  // Answers null when the window was refused, and false when it is open. The strip's "pagehide"
  // writes "hidden" into the page that opened it, which shows later that the page learns of the
  // closing.
  const draw = (name: string) =>
    frame.evaluate((frameName) => {
      const strip = open("", frameName);
      strip?.document.body.append(frameName);
      strip?.addEventListener("pagehide", () => document.body.append("hidden"));
      return strip?.closed ?? null;
    }, name);
  expect(await draw("other")).toBeNull();
  // Tried again until the strip opens; a refused try must not count as a tooltip, since exactly
  // two are expected at the end.
  await expect.poll(() => draw("tooltip")).toBe(false);
  tooltips[0]?.show();
  const strip = page.frameLocator("iframe.tooltip");
  await strip.getByText("tooltip").waitFor();
  expect(await page.locator("iframe.tooltip").boundingBox()).toMatchObject({ x: 0, height: 100 });

  tooltips[0]?.close();
  await frame.getByText("hidden").waitFor();
  expect(await page.locator("iframe.tooltip").isVisible()).toBe(false);
  await draw("tooltip");
  // Opening the same name again gives the strip that is already there, so this time the page
  // closes it and the shell has to notice.
  await frame.evaluate(() => open("", "tooltip")?.close());
  await expect.poll(() => tooltips.map(({ isDestroyed }) => isDestroyed)).toEqual([true, true]);
  view.page.close();
});

test("dropped files go to the page, and to the shell when the page does not take them", async () => {
  const session = await tests.page.context().newCDPSession(tests.page);
  const file = fileURLToPath(import.meta.url);
  const data = { items: [], files: [file], dragOperationsMask: 1 };
  const dropped: string[] = [];
  a.view.page.on("filesDropped", ({ paths }) => dropped.push(...paths));
  const drop = async (x: number, y: number) => {
    for (const type of ["dragEnter", "dragOver", "drop"] as const) {
      await session.send("Input.dispatchDragEvent", { type, x, y, data });
    }
  };
  // Only the second drop lands where the view takes it, so the file is listed once and not twice.
  await drop(600, 10);
  await drop(100, 100);
  await expect.poll(() => dropped).toEqual([file]);
  // Not awaited yet, for the promise resolves only with the drop that follows.
  const taken = a.frame.evaluate(
    () =>
      new Promise((resolve) => {
        // Without this the browser would take the page for one that accepts no files, and send it
        // no "drop".
        addEventListener("dragover", (event) => event.preventDefault());
        addEventListener("drop", (event) => {
          event.preventDefault();
          resolve(event.dataTransfer?.files[0]?.name);
        });
      }),
  );
  // A further round trip to the page, after which the listeners from the call before are in place.
  await a.frame.evaluate(() => 0);
  await drop(100, 100);
  expect(await taken).toBe("chromium-windows.browser.test.ts");
  expect(dropped).toEqual([file]);
  // No drop may make the browser open the file in place of the framing page or the view's page.
  expect([tests.page.url(), a.view.page.address]).toEqual([
    "http://sievelab.localhost/",
    "svlb://editor/",
  ]);
});

test("windows that the host did not open are closed", async () => {
  const context = tests.page.context();
  // The host may close the new page while Playwright still waits for it, which makes this call
  // fail; only the list of pages counts.
  await context.newPage().catch(() => {});
  await expect.poll(() => context.pages()).toEqual([tests.page]);
  expect(tests.window.isDestroyed).toBe(false);
});

test("a window closes only when the shell lets it, and ends its pages", async () => {
  const { window, page, host } = tests;
  const events: string[] = [];
  window.on("closed", () => events.push("closed"));
  a.view.page.on("destroyed", () => events.push("destroyed"));
  host.application.on("allWindowsClosed", () => events.push("all closed"));
  const stop = window.on("closeRequested", ({ cancel }) => {
    events.push("asked");
    cancel();
  });
  const programs = mkdtempSync(join(tmpdir(), "programs-"));
  // Found first on the PATH, this program keeps the file dialog open for ten minutes unless it is
  // ended. With exec no shell stays between, so ending the process ends the sleep itself.
  writeFileSync(join(programs, "zenity"), "#!/bin/sh\nexec sleep 600", { mode: 0o755 });
  vi.stubEnv("PATH", `${programs}:${process.env.PATH}`);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(programs, { recursive: true });
  });
  const file = host.dialogs.chooseFile(window, {});
  const session = await page.context().newCDPSession(page);
  // Unlike destroy(), this asks as a user's click on the close button would, so the shell can
  // refuse.
  await session.send("Page.close");
  await expect.poll(() => events).toEqual(["asked"]);
  // Who closes a window needs no file for it any more.
  expect(await file).toBe(null);
  expect(await a.frame.evaluate(() => "still there")).toBe("still there");
  stop();
  await session.send("Page.close");
  // The second closing adds no "asked", as that listener is gone. Pages end before their window
  // reports "closed", and the application hears of it last.
  await expect.poll(() => events).toEqual(["asked", "destroyed", "closed", "all closed"]);
});
