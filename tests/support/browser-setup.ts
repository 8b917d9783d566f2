import { execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { getPriority, setPriority } from "node:os";
import { join, relative } from "node:path";
import { fileURLToPath } from "node:url";
import { type BrowserServer, chromium } from "playwright-core";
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

const outDir = join(root, ".cache/browser-tests");
const styleFile = "style.css";

/** Tests wait for files by their names. */
const assetFileNames = "assets/[hash]/[name][extname]";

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

/** Stands for everything that the build reads. */
function hashInputs(namedSources: readonly string[]): string {
  const hash = createHash("sha256").update(JSON.stringify(namedSources));
  const inputs = ["apps", "packages", "engines", "engines/dist", "tests/support"]
    .flatMap((folder) => listFiles(folder))
    .filter((path) => !path.endsWith(".test.ts"));
  for (const path of [...inputs, "package-lock.json"]) {
    hash.update(path).update(readFileSync(join(root, path)));
  }
  return hash.digest("hex");
}

/** Builds what the browser tests load, unless it is there already. */
async function buildSources(settings: InlineConfig, namedSources: readonly string[]) {
  const keyFile = join(outDir, "inputs");
  const key = hashInputs(namedSources);
  if (existsSync(keyFile) && readFileSync(keyFile, "utf8") === key) return;
  await build(settings);
  writeFileSync(keyFile, key);
}

/** Starts one browser, and one server of what the browser tests load, for all of them. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const namedSources = findNamedSources();
  const settings: InlineConfig = {
    root,
    configFile: false,
    logLevel: "error",
    appType: "custom",
    publicDir: false,
    // As in the application; what runs tests has set another one, for which React checks all it does.
    define: { "process.env.NODE_ENV": '"production"' },
    oxc: { jsx: { development: false } },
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
      outDir,
      emptyOutDir: true,
      minify: false,
      cssCodeSplit: false,
      assetsInlineLimit: 0,
      reportCompressedSize: false,
      rollupOptions: {
        // Each source that a test names keeps its address; what several need is loaded once.
        input: Object.fromEntries(namedSources.map((path) => [path.slice(1), root + path])),
        preserveEntrySignatures: "strict",
        output: {
          entryFileNames: "[name].js",
          assetFileNames: ({ names }) => (names.includes(styleFile) ? styleFile : assetFileNames),
        },
      },
    },
  };
  await buildSources(settings, namedSources);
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
