import { execFileSync } from "node:child_process";
import { fileURLToPath } from "node:url";
import { chromium } from "playwright-core";
import { createServer } from "vite";
import type { TestProject } from "vitest/node";

const root = fileURLToPath(new URL("../..", import.meta.url));

declare module "vitest" {
  export interface ProvidedContext {
    browserEndpoint: string;
    sourceServer: string;
  }
}

/** The installed Chromium: the setting SIEVELAB_CHROMIUM, else the one on PATH. */
function findChromium(): string {
  return (
    process.env.SIEVELAB_CHROMIUM ??
    execFileSync("which", ["chromium"], { encoding: "utf8" }).trim()
  );
}

/** Starts one browser and one server of the repository's sources for all browser tests. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const server = await createServer({
    root,
    configFile: false,
    logLevel: "error",
    appType: "custom",
    cacheDir: `${root}/.cache/vite-tests`,
    worker: { format: "es" },
    // A page that reloads in the middle of a test loses its modules.
    server: { host: "127.0.0.1", port: 0, hmr: false, watch: null },
    // Found ahead: a package met only in the middle of a test would make the server reload the page.
    optimizeDeps: {
      entries: ["apps/web/**/*.{ts,tsx}", "!**/*.test.{ts,tsx}", "!**/{dist,node_modules}/**"],
    },
    plugins: [
      {
        name: "blank-page",
        configureServer(vite) {
          vite.middlewares.use("/blank", (_request, response) => {
            response.setHeader("content-type", "text/html; charset=utf-8");
            // As in the application, where pages may share memory with their workers.
            response.setHeader("document-isolation-policy", "isolate-and-require-corp");
            response.end(
              '<!doctype html><html lang="en"><title>Test</title><body><div id="root"></div>',
            );
          });
        },
      },
    ],
  });
  await server.listen();
  const browser = await chromium.launchServer({
    executablePath: findChromium(),
    args: [
      "--disable-quic",
      "--disable-background-networking",
      "--disable-component-update",
      "--disable-sync",
    ],
  });
  project.provide("browserEndpoint", browser.wsEndpoint());
  project.provide("sourceServer", server.resolvedUrls!.local[0]!);
  return async () => {
    await browser.close();
    await server.close();
  };
}
