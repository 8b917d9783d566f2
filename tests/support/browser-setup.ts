import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { getPriority, setPriority } from "node:os";
import { fileURLToPath } from "node:url";
import { type BrowserServer, chromium } from "playwright-core";
import { preview } from "vite";
import type { TestProject } from "vitest/node";
import { notePageFile } from "../../scripts/passed-tests/page-notes.mjs";
import { buildPageSources, outDir, styleFile } from "./page-sources.ts";

const root = fileURLToPath(new URL("../..", import.meta.url));

declare module "vitest" {
  export interface ProvidedContext {
    browserEndpoint: string;
    sourceServer: string;
  }
}

/**
 * The browser of the setting SIEVELAB_CHROMIUM, else Chromium without what surrounds a page, which takes
 * longer than most pages.
 */
function findChromium(): string {
  return (
    process.env.SIEVELAB_CHROMIUM ??
    execFileSync("which", ["chromium-headless-shell"], { encoding: "utf8" }).trim()
  );
}

/**
 * The whole Chromium puts its pages before other programs, where it may. This one doesn't, and on a busy
 * machine engines would then load for longer than the pages wait.
 */
async function launchBrowser(): Promise<BrowserServer> {
  const priority = getPriority();
  try {
    setPriority(-8);
  } catch {
    // Only the system's administrator may.
  }
  const browser = await chromium.launchServer({
    executablePath: findChromium(),
    args: [
      "--disable-quic",
      "--disable-background-networking",
      "--disable-component-update",
      "--disable-sync",
    ],
  });
  setPriority(priority);
  return browser;
}

/** Starts one browser, and one server of what the browser tests load, for all of them. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  await buildPageSources();
  const server = await preview({
    root,
    configFile: false,
    logLevel: "error",
    appType: "custom",
    publicDir: false,
    build: { outDir },
    preview: { host: "127.0.0.1", port: 0 },
    plugins: [
      {
        name: "blank-page",
        configurePreviewServer({ middlewares }) {
          middlewares.use((request, response, next) => {
            const { url = "", headers } = request;
            const isSource = /^\/apps\/.*\.json$/.test(url);
            if (/\.tsx?$/.test(url)) request.url += ".js";
            const test = /\btest=([^;]+)/.exec(headers.cookie ?? "")?.[1];
            if (test)
              notePageFile(decodeURIComponent(test), (isSource ? root : outDir) + request.url);
            if (isSource) return response.end(readFileSync(root + url));
            if (url !== "/blank") return next();
            response.setHeader("content-type", "text/html; charset=utf-8");
            // As in the application, where pages may share memory with their workers.
            response.setHeader("document-isolation-policy", "isolate-and-require-corp");
            response.end(
              `<!doctype html><html lang="en"><title>Test</title><link rel="stylesheet" href="/${styleFile}"><body><div id="root"></div>`,
            );
          });
        },
      },
    ],
  });
  const browser = await launchBrowser();
  project.provide("browserEndpoint", browser.wsEndpoint());
  project.provide("sourceServer", server.resolvedUrls!.local[0]!);
  return async () => {
    await browser.close();
    await server.close();
  };
}
