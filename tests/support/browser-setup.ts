import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { relative } from "node:path";
import { fileURLToPath } from "node:url";
import { chromium } from "playwright-core";
import { build, type InlineConfig, preview } from "vite";
import type { TestProject } from "vitest/node";
import { listFiles } from "../../scripts/list-files.ts";

const root = fileURLToPath(new URL("../..", import.meta.url));

declare module "vitest" {
  export interface ProvidedContext {
    browserEndpoint: string;
    sourceServer: string;
  }
}

/** Tests wait for files by their names. */
const assetFileNames = "assets/[hash]/[name][extname]";

/** The installed Chromium: the setting SIEVELAB_CHROMIUM, else the one on PATH. */
function findChromium(): string {
  return (
    process.env.SIEVELAB_CHROMIUM ??
    execFileSync("which", ["chromium"], { encoding: "utf8" }).trim()
  );
}

/** The addresses of source files that browser tests name, such as "/apps/web/store/index.ts". */
function findNamedSources(): string[] {
  const sources = ["apps", "packages"]
    .flatMap((folder) => listFiles(folder))
    .filter((path) => path.endsWith(".browser.test.ts"))
    .flatMap(
      (path) =>
        readFileSync(`${root}/${path}`, "utf8").match(
          /(?<=")\/(apps|packages)\/[^"]+\.tsx?(?=")/g,
        ) ?? [],
    );
  return [...new Set(sources)];
}

/** Starts one browser, and one server of what the browser tests load, for all of them. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const settings: InlineConfig = {
    root,
    configFile: false,
    logLevel: "error",
    appType: "custom",
    publicDir: false,
    worker: {
      format: "es",
      rollupOptions: {
        output: {
          // As the address of its source, by which a test can tell it from others.
          entryFileNames: ({ facadeModuleId }) =>
            `${relative(root, facadeModuleId ?? "worker")}.js`,
          assetFileNames,
        },
      },
    },
    build: {
      outDir: `${root}/.cache/browser-tests`,
      emptyOutDir: true,
      minify: false,
      cssCodeSplit: false,
      assetsInlineLimit: 0,
      reportCompressedSize: false,
      rollupOptions: {
        // Each source that a test names keeps its address; what several need is loaded once.
        input: Object.fromEntries(findNamedSources().map((path) => [path.slice(1), root + path])),
        preserveEntrySignatures: "strict",
        output: { entryFileNames: "[name].js", assetFileNames },
      },
    },
  };
  const [built] = [await build(settings)].flat();
  if (!built || !("output" in built)) throw new Error("The pages of the tests were not built.");
  const style = built.output.find(({ fileName }) => fileName.endsWith(".css"))!.fileName;
  const server = await preview({
    ...settings,
    preview: { host: "127.0.0.1", port: 0 },
    plugins: [
      {
        name: "blank-page",
        configurePreviewServer({ middlewares }) {
          middlewares.use((request, response, next) => {
            const { url = "" } = request;
            if (/^\/apps\/.*\.json$/.test(url)) return response.end(readFileSync(root + url));
            if (/\.tsx?$/.test(url)) request.url += ".js";
            if (url !== "/blank") return next();
            response.setHeader("content-type", "text/html; charset=utf-8");
            // As in the application, where pages may share memory with their workers.
            response.setHeader("document-isolation-policy", "isolate-and-require-corp");
            response.end(
              `<!doctype html><html lang="en"><title>Test</title><link rel="stylesheet" href="/${style}"><body><div id="root"></div>`,
            );
          });
        },
      },
    ],
  });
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
