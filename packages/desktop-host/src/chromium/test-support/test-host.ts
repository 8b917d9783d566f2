import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Frame, type Page } from "playwright-core";
import type {
  DesktopHost,
  HostView,
  HostWindow,
  ViewOptions,
  WindowOptions,
} from "../../desktop-host.ts";
import { buildPageFiles } from "../build-page-files.ts";
import { type ChromiumHostOptions, createChromiumHost } from "../chromium-host.ts";

export const viewOptions: ViewOptions = { developerTools: false };

const bridgeModule = fileURLToPath(new URL("test-bridge.ts", import.meta.url));

export const windowOptions: WindowOptions = {
  title: "Test",
  icon: null,
  width: 1200,
  height: 800,
  minWidth: 800,
  minHeight: 500,
};

export interface TestView {
  view: HostView;
  frame: Frame;
  load(address: string): Promise<void>;
}

/** A host with one window, whose pages can be used as a person would. */
export interface TestHost {
  host: DesktopHost;
  window: HostWindow;
  /** The framing page with the menus. */
  page: Page;
  /** What the shell answers for an address's path; by default an empty page. */
  files: Map<string, string>;
  /** Answers the requests in place of `files`. */
  answer: ((request: Request) => Promise<Response>) | null;
  openView(address?: string): Promise<TestView>;
  /** Resolves when the application has ended. */
  ended: Promise<void>;
  stop(): Promise<void>;
}

/** A host in a folder of its own that lets the test live on when the application ends. */
export async function createTestHost(
  options: Partial<ChromiumHostOptions> = {},
): Promise<{ host: DesktopHost; ended: Promise<void> }> {
  const folder = mkdtempSync(join(tmpdir(), "host-"));
  const pageFiles = join(folder, "pages");
  await buildPageFiles(pageFiles, bridgeModule);
  let exit: () => void = () => {};
  const ended = new Promise<void>((resolve) => {
    exit = () => {
      rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
      resolve();
    };
  });
  const host = createChromiumHost({
    name: "Test",
    version: "1.0.0",
    userDataFolder: folder,
    applicationFolder: "/",
    pageFiles,
    exit,
    ...options,
  });
  return { host, ended };
}

export async function startTestHost(options: Partial<ChromiumHostOptions> = {}): Promise<TestHost> {
  const { host, ended } = await createTestHost({ opensPort: true, ...options });
  let views = 0;
  const files = new Map<string, string>();
  host.serveRequests((request) => {
    if (tests.answer) return tests.answer(request);
    const body = files.get(new URL(request.url).pathname) ?? "<!doctype html><title>Page</title>";
    return new Response(body, { headers: { "content-type": "text/html" } });
  });
  await host.application.whenReady();
  const window = host.createWindow(windowOptions);
  window.show();

  const portFile = join(host.application.folders.userData, "browser/DevToolsActivePort");
  const [port] = readFileSync(portFile, "utf8").split("\n");
  const browser: Browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const page = browser.contexts()[0]!.pages()[0]!;
  // Only the test's own limit counts.
  page.setDefaultTimeout(0);
  // Playwright would answer questions and choose a theme in the host's place.
  page.on("dialog", () => {});
  await page.emulateMedia({ colorScheme: null });
  const tests: TestHost = {
    host,
    window,
    page,
    files,
    answer: null,
    ended,
    async openView(address = "svlb://editor/") {
      const view = host.createView(viewOptions);
      window.addView(view, "top");
      // Side by side, so that each can be clicked.
      view.setBounds({ x: 400 * views++, y: 0, width: 400, height: 400 });
      await view.page.load(address);
      const frame = page.frames().at(-1)!;
      return {
        view,
        frame,
        async load(next) {
          await view.page.load(next);
          // Playwright may hear of the new document a little later than the host.
          await frame.waitForURL((url) => url.href.endsWith(next.replace("svlb://editor", "")));
        },
      };
    },
    async stop() {
      await browser.close();
      host.application.quit();
      await ended;
    },
  };
  return tests;
}
