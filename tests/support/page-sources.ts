import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join, relative } from "node:path";
import { fileURLToPath } from "node:url";
import { build, type InlineConfig } from "vite";
import { listFiles } from "../../scripts/list-files.ts";

const root = fileURLToPath(new URL("../..", import.meta.url));

/** Where what the browser tests load is built. */
export const outDir = join(root, ".cache/browser-tests");
export const styleFile = "style.css";

/** Tests wait for files by their names. */
const assetFileNames = "assets/[hash]/[name][extname]";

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
  const inputs = ["apps", "packages", "engines", "tests/support"]
    .flatMap((folder) => listFiles(folder))
    .filter((path) => !path.endsWith(".test.ts"));
  for (const path of [...inputs, "package-lock.json"]) {
    hash.update(path).update(readFileSync(join(root, path)));
  }
  return hash.digest("hex");
}

function createSettings(namedSources: readonly string[]): InlineConfig {
  return {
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
}

/** Builds what the browser tests load, unless it is there already. */
export async function buildPageSources(): Promise<void> {
  const namedSources = findNamedSources();
  const keyFile = join(outDir, "inputs");
  const key = hashInputs(namedSources);
  if (existsSync(keyFile) && readFileSync(keyFile, "utf8") === key) return;
  await build(createSettings(namedSources));
  writeFileSync(keyFile, key);
}
