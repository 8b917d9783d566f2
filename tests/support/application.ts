import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, readFileSync, readlinkSync, rmSync } from "node:fs";
import { rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { chromium, type Frame, type Page } from "playwright-core";
import { expect, onTestFinished } from "vitest";
import { root } from "../../scripts/run-step.mjs";
import { PATIENCE } from "./patience.ts";
import { patientPage } from "./patient-page.ts";

/** Where each edition is built, and the folder of its data within the user's. */
const editions = {
  own: { program: "dist/main.js", dataFolder: "SieveLab" },
  team: { program: ".cache/main.js", dataFolder: "SieveLab Enterprise" },
};

export interface StartOptions {
  /** The one for a team has to be built before, and its data must name the team's server. */
  edition?: keyof typeof editions;
  parameters?: readonly string[];
  environment?: Record<string, string>;
  /** The packaged application to start in place of the built one. */
  packageFile?: string;
}

/** The built application, running without a display. */
export interface Application {
  /** The whole window: the menu bar, and every page in a frame of its own. */
  window: Page;
  /** The page with the tab strip. */
  shell: Frame;
  /** Gives the page of the tab in view, once there is one. */
  getEditor(): Promise<Frame>;
  /** What the pages reported as errors. */
  errors: string[];
  /** Starts the program once more, as the desktop does to open a file. */
  startAgain(...parameters: string[]): Promise<void>;
  /** Ends the application as a loss of power would. */
  kill(): Promise<void>;
  /** Ends the application as the user does. */
  quit(): Promise<void>;
}

/** Makes a folder for one user's data. It goes with the test; a benchmark removes it itself. */
export function createProfile(): { folder: string; remove(): Promise<void> } {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-application-"));
  // A browser that was killed may still be writing.
  const remove = () => rm(folder, { recursive: true, force: true, maxRetries: 20 });
  if (process.env.VITEST) onTestFinished(remove);
  return { folder, remove };
}

/**
 * Starts the application with a user's data and waits for its first tab. It ends with the test, also
 * when the test does not wait for it.
 */
export async function startApplication(
  profileFolder: string,
  { edition = "own", parameters = [], environment = {}, packageFile }: StartOptions = {},
): Promise<Application> {
  const { program, dataFolder } = editions[edition];
  const browserFolder = join(profileFolder, dataFolder, "browser");
  const portFile = join(browserFolder, "DevToolsActivePort");
  rmSync(portFile, { force: true });
  const noteTaking = process.env.VITEST ? ["--import", getNoteTaker()] : [];
  const [command, ...before] = packageFile
    ? [packageFile]
    : [process.execPath, ...noteTaking, join(root, "apps/desktop", program)];
  const start = (...flags: string[]) =>
    spawn(command, [...before, "--headless", ...flags], {
      env: { ...process.env, ...environment, XDG_CONFIG_HOME: profileFolder },
      // The channel closes when the test process ends, however it does, and the application with it.
      stdio: ["ignore", "inherit", "inherit", "ipc"],
    });
  const child = start("--open-test-port", ...parameters);
  const hasEnded = () => child.exitCode !== null || child.signalCode !== null;
  async function kill(): Promise<void> {
    const browserId = readBrowserId(browserFolder);
    const exit = hasEnded() ? null : once(child, "exit");
    child.kill("SIGKILL");
    await exit;
    // It would end by itself, but not before the test goes on.
    if (browserId) endProcesses(browserId);
  }
  async function quit(): Promise<void> {
    const exit = once(child, "exit");
    child.kill("SIGTERM");
    const hasQuit = await Promise.race([exit, setTimeout(PATIENCE, null, { ref: false })]);
    if (!hasQuit) throw new Error("The application did not quit.");
  }
  // A benchmark is no test, and ends the application itself.
  if (process.env.VITEST) onTestFinished(kill);

  const port = await waitFor(() => readPort(portFile), child);
  // A second debugger that connects while the browser makes a page can keep it from loading.
  await waitFor(() => hasFirstTab(port), child);
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const window = await waitFor(() => browser.contexts()[0]?.pages()[0], child);
  window.setDefaultTimeout(PATIENCE);
  // The application answers dialogs and sets the theme itself.
  window.on("dialog", () => {});
  await window.emulateMedia({ colorScheme: null });

  const errors: string[] = [];
  window.on("pageerror", (error) => errors.push(String(error)));
  window.on("console", (message) => {
    if (message.type() === "error") errors.push(`${message.text()} ${message.location().url}`);
  });

  const shell = await waitFor(() => window.frame("view-1") ?? undefined, child);
  const getEditor = async () => {
    await shell.locator("[role=tab][aria-selected=true]").waitFor();
    // The strip marks a tab as soon as it is chosen; until it is in view, the window keeps its keys.
    await window.waitForFunction(() => document.activeElement?.id !== "keys");
    await shell.locator("#app-loading").waitFor({ state: "detached" });
    // A page that is still starting lies beneath the one in view.
    const name = await window
      .locator("iframe[name^=view-]:not([name=view-1], [hidden])")
      .evaluateAll(
        (views) =>
          views
            .map((view) => ({ name: view.getAttribute("name"), level: Number(view.style.zIndex) }))
            .sort((a, b) => b.level - a.level)[0]?.name,
      );
    const frame = name && window.frame(name);
    if (!frame) throw new Error("The tab has no page.");
    await frame.evaluate(patientPage);
    return frame;
  };
  await getEditor();
  return {
    window,
    shell,
    getEditor,
    errors,
    async startAgain(...files) {
      await once(start(...files), "exit");
    },
    kill,
    quit,
  };
}

/** The module that notes what the pages of this test load. */
function getNoteTaker(): string {
  const module = new URL("note-page-files.mjs", import.meta.url);
  module.searchParams.set("test", expect.getState().testPath!);
  return module.href;
}

function readPort(portFile: string): string | undefined {
  try {
    return readFileSync(portFile, "utf8").split("\n")[0];
  } catch {
    return undefined;
  }
}

/** Whether the tab strip's page, the first view, has loaded, and that of a tab has begun to. */
async function hasFirstTab(port: string): Promise<boolean> {
  const answer = await fetch(`http://127.0.0.1:${port}/json/list`);
  const targets: { url: string }[] = await answer.json();
  // The tab strip gets its frame for tooltips once its page can be read.
  const wanted = [/^http:\/\/view-1\..*\/blank$/, /^http:\/\/view-(?!1\.)/];
  return wanted.every((pattern) => targets.some(({ url }) => pattern.test(url)));
}

/** The browser's process, which also names the group of all that belong to it. */
function readBrowserId(browserFolder: string): number | null {
  try {
    const lock = readlinkSync(join(browserFolder, "SingletonLock"));
    return Number(/-(\d+)$/.exec(lock)?.[1]) || null;
  } catch {
    return null;
  }
}

function endProcesses(group: number): void {
  try {
    process.kill(-group, "SIGKILL");
  } catch {
    // They have ended already.
  }
}

async function waitFor<Value>(
  read: () => Value | undefined | Promise<Value | undefined>,
  child: ChildProcess,
): Promise<Value> {
  const end = Date.now() + PATIENCE;
  while (Date.now() < end) {
    const value = await read();
    if (value) return value;
    if (child.exitCode !== null || child.signalCode !== null) break;
    await setTimeout(20);
  }
  throw new Error("The application did not start.");
}
