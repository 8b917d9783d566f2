import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { chromium, type Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { createTestFolder } from "../test-support/test-desktop.ts";

const program = fileURLToPath(new URL("../test-support/start-chromium.ts", import.meta.url));

/** Starts the application without a display, the user's way to start it once more included. */
function start(profile: string, ...parameters: string[]): ChildProcess {
  const { DISPLAY: _, WAYLAND_DISPLAY: __, ...env } = process.env;
  const child = spawn(process.execPath, ["--import", "tsx", program, ...parameters], {
    env: { ...env, TEST_PROFILE: profile },
    stdio: ["ignore", "inherit", "inherit"],
  });
  onTestFinished(() => kill(child));
  return child;
}

async function kill(child: ChildProcess): Promise<void> {
  if (child.exitCode !== null || child.signalCode !== null) return;
  child.kill("SIGKILL");
  await once(child, "exit");
}

/** Gives the window of the application once its first tab is there. */
async function openWindow(profile: string, known = ""): Promise<Page> {
  const portFile = join(profile, "browser/DevToolsActivePort");
  const readPort = () => (existsSync(portFile) ? readFileSync(portFile, "utf8") : "");
  await expect.poll(readPort).not.toBe(known);
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${readPort().split("\n")[0]}`);
  onTestFinished(() => browser.close());
  const [page] = browser.contexts()[0]!.pages();
  return page!;
}

const tabs = (window: Page) => window.frameLocator("iframe[name=view-1]").getByRole("button");
const text = (window: Page) =>
  window.frameLocator("iframe >> visible=true").last().locator("textarea");

test("the window restores its tabs after a kill, and a second start hands over", async () => {
  const profile = createTestFolder();
  const first = start(profile);
  const window = await openWindow(profile);
  const document = window.frameLocator("iframe[name=view-1]").locator("html");
  await expect.poll(() => document.getAttribute("data-theme")).toBe("light");
  expect(await document.getAttribute("data-platform")).toBe(process.platform);
  await text(window).fill("kept");
  const readDrafts = () => {
    const folder = join(profile, "session/drafts");
    return existsSync(folder)
      ? readdirSync(folder).map((name) => readFileSync(join(folder, name), "utf8"))
      : [];
  };
  await expect.poll(() => readDrafts().join()).toContain("kept");

  const second = start(profile, "new-tab");
  expect(await once(second, "exit")).toEqual([0, null]);
  await expect.poll(() => tabs(window).count()).toBe(2);
  await tabs(window).first().click();
  await expect.poll(() => text(window).inputValue()).toBe("kept");
  const port = readFileSync(join(profile, "browser/DevToolsActivePort"), "utf8");
  await kill(first);

  start(profile);
  const restored = await openWindow(profile, port);
  await expect.poll(() => tabs(restored).count()).toBe(2);
  await expect.poll(() => text(restored).inputValue()).toBe("kept");
});
