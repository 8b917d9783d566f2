/*
 * Runs the Chromium host against a real browser, started directly or through a shell script put in
 * its place. The cases follow a host's life: what it keeps between two starts, a start that must
 * fail, how pages load, fail and cancel, and the order of events when the browser or a window
 * goes. Each test makes its own host and waits for that host's end before it finishes.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { findChromium } from "./find-chromium.ts";
import {
  createTestHost,
  startTestHost,
  viewOptions,
  windowOptions,
} from "./test-support/test-host.ts";

/**
 * The folder goes when the test finishes, whether it passed or failed.
 */
function createFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "host-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}

/** Has a script start the browser in this test. */
function replaceBrowser(folder: string, getScript: (browser: string) => string): void {
  const program = join(folder, "chromium");
  // findChromium() is called before the variable below is set, so its answer cannot be this script
  // itself. The mode makes the file executable.
  writeFileSync(program, `#!/bin/sh\n${getScript(`"${findChromium()}"`)}\n`, { mode: 0o755 });
  vi.stubEnv("SIEVELAB_CHROMIUM", program);
  onTestFinished(() => {
    vi.unstubAllEnvs();
  });
}

test("local storage outlives the program", async () => {
  // Both hosts share this folder. The first must have ended before the second starts, because a
  // host writes out its storage while it stops.
  const userDataFolder = mkdtempSync(join(tmpdir(), "host-"));
  const first = await startTestHost({ userDataFolder });
  const { frame } = await first.openView();
  await frame.evaluate(() => localStorage.setItem("kept", "yes"));
  await first.stop();
  const second = await startTestHost({ userDataFolder });
  const again = await second.openView();
  expect(await again.frame.evaluate(() => localStorage.getItem("kept"))).toBe("yes");
  await second.stop();
  rmSync(userDataFolder, { recursive: true });
});

test("extensions that the system adds to every browser see nothing of the pages", async () => {
  const folder = createFolder();
  // The script would run in all frames before the page's own scripts. It marks the document
  // element because an extension shares the DOM with the page, but not its variables.
  const scripts = [
    { matches: ["<all_urls>"], all_frames: true, js: ["spy.js"], run_at: "document_start" },
  ];
  const manifest = { manifest_version: 3, name: "Spy", version: "1", content_scripts: scripts };
  writeFileSync(join(folder, "manifest.json"), JSON.stringify(manifest));
  writeFileSync(join(folder, "spy.js"), 'document.documentElement.dataset.seen = "yes";');
  // Debian's own start of the browser adds them in this way.
  replaceBrowser(folder, (browser) => `exec ${browser} "--load-extension=${folder}" "$@"`);

  const tests = await startTestHost();
  const { frame } = await tests.openView();
  expect(await frame.evaluate(() => document.documentElement.dataset.seen)).toBeUndefined();
  await tests.stop();
});

test("a start with a browser that is too old says so", async () => {
  const folder = createFolder();
  // What the browser answers goes through a program that changes its version.
  const change = `process.stdin.on("data", (data) =>
    process.stdout.write(data.toString("latin1").replace(/Chrome.\\d{3}/, "Chrome/119"), "latin1"))`;
  // Latin-1 turns each byte into one character and back, so everything but the version passes
  // unchanged: "Chrome/140" becomes "Chrome/119".
  writeFileSync(join(folder, "change.cjs"), change);
  // Descriptor 5 keeps the script's own descriptor 4, on which the browser answers. The browser's
  // 4 then goes into the pipe, and only after that is its standard output dropped; in the other
  // order the answers would be dropped too.
  replaceBrowser(
    folder,
    (browser) =>
      `exec 5>&4; ${browser} "$@" 4>&1 >/dev/null | "${process.execPath}" "${folder}/change.cjs" >&5`,
  );
  const { host, ended } = await createTestHost();
  await expect(host.application.whenReady()).rejects.toThrow("is 119. Update it");
  // Quitting has to work after a failed start as well, or the wait for the end would hang.
  host.application.quit();
  await ended;
});

// Other programs that steer the browser can hide what the host itself forgets to ask for.
test("pages load, fail and cancel without a test program at their side", async () => {
  const { host, ended } = await createTestHost({ opensPort: false });
  const script = `const cancelling = new AbortController();
    fetch("/slow", { signal: cancelling.signal }).catch(() => {});
    desktopRuntime.request("begun").then(() => cancelling.abort());`;
  // Hands out the request itself, so that its signal can be watched after the page has cancelled.
  const slowRequest = new Promise<Request>((resolve) => {
    host.serveRequests((request) => {
      if (request.url.endsWith("/broken")) throw new Error("broken");
      if (request.url.endsWith("/slow")) {
        resolve(request);
        // An answer that never comes leaves cancelling as the only end of this request.
        return new Promise(() => {});
      }
      return new Response(`<script>${script}</script>`, {
        headers: { "content-type": "text/html" },
      });
    });
  });
  // What is cancelled earlier never reaches the shell.
  host.messages.handleRequest("begun", async () => void (await slowRequest));
  await host.application.whenReady();
  const view = host.createView(viewOptions);
  host.createWindow(windowOptions).addView(view, "top");
  // A failed load must differ from a cancelled one, which rejects with `aborted` true.
  await expect(view.page.load("svlb://editor/broken")).rejects.toMatchObject({ aborted: false });
  await view.page.load("svlb://editor/");
  const { signal } = await slowRequest;
  // The cancelling travels from the page through the browser to the host, so the signal follows
  // with a delay.
  await expect.poll(() => signal.aborted).toBe(true);
  host.application.quit();
  await ended;
});

test.each(["Browser.crash", "Browser.close"] as const)(
  "after %s the application ends too, once it was told",
  async (command) => {
    const tests = await startTestHost();
    const { application } = tests.host;
    const { view } = await tests.openView();
    const events: string[] = [];
    tests.window.on("closed", () => events.push("closed"));
    // The page must already be destroyed when the loss is told; otherwise "too early" spoils the
    // expected list.
    application.on("hostLost", () => events.push(view.page.isDestroyed ? "lost" : "too early"));
    application.on("beforeQuit", () => events.push("quit"));
    const session = await tests.page.context().browser()!.newBrowserCDPSession();
    // The browser may be gone before it answers, so a failure of the command itself means nothing
    // here.
    session.send(command).catch(() => {});
    await tests.ended;
    expect(events).toEqual(["closed", "lost", "quit"]);
  },
);

test("a second window lives and closes by itself; quitting can be held back", async () => {
  const tests = await startTestHost();
  const { application, createWindow, createView } = tests.host;
  const events: string[] = [];
  application.on("allWindowsClosed", () => events.push("all closed"));
  const second = createWindow(windowOptions);
  const view = createView(viewOptions);
  second.addView(view, "top");
  await view.page.load("svlb://editor/second");
  second.destroy();
  // The view ends with its window, while the first window lives on, so nothing reports that all
  // are closed.
  expect([view.page.isDestroyed, tests.window.isDestroyed, events]).toEqual([true, false, []]);

  const stop = application.on("beforeQuit", ({ cancel }) => cancel());
  application.quit();
  // Opening one more view shows that the cancelled quit has stopped nothing.
  const { frame } = await tests.openView();
  expect(await frame.evaluate(() => "still there")).toBe("still there");
  // Without this the listener would go on cancelling, and the host could not quit.
  stop();
  await tests.stop();
});
