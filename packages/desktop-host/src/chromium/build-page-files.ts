import { readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type BuildOptions, build } from "esbuild";

const sources = fileURLToPath(new URL("./in-page/", import.meta.url));

const shared: BuildOptions = { bundle: true, minify: true, format: "iife", target: "chrome120" };

/**
 * Makes the files that the host shows and runs in its pages, for `ChromiumHostOptions.pageFiles`.
 * The default export of `bridgeModule` is the shell's `BridgeScript`.
 */
export async function buildPageFiles(folder: string, bridgeModule: string): Promise<void> {
  await Promise.all([buildBridge(folder, bridgeModule), buildFrame(folder)]);
}

/** The script that runs in a view before the page's own; the host puts `settings` around it. */
async function buildBridge(folder: string, bridgeModule: string): Promise<void> {
  const contents = `
    import { startBridge } from "./bridge/bridge.ts";
    import startShell from ${JSON.stringify(bridgeModule)};
    startBridge(settings, startShell);
  `;
  await build({
    ...shared,
    stdin: { contents, resolveDir: sources, loader: "ts" },
    outfile: join(folder, "bridge.js"),
  });
}

/** The page that frames a window's views: one document with all it needs but its fonts. */
async function buildFrame(folder: string): Promise<void> {
  await build({
    ...shared,
    entryPoints: [join(sources, "frame/frame.ts"), join(sources, "frame/frame.css")],
    outdir: folder,
    loader: { ".woff2": "file" },
    assetNames: "fonts/[name]",
    publicPath: "/",
  });
  const read = (path: string) => readFile(path, "utf8");
  const [html, style, script] = await Promise.all([
    read(join(sources, "frame/frame.html")),
    read(join(folder, "frame.css")),
    read(join(folder, "frame.js")),
  ]);
  const document = html
    .replace('<link rel="stylesheet" href="/frame.css">', () => `<style>${style}</style>`)
    .replace('<script src="/frame.js"></script>', () => `<script>${script}</script>`);
  await writeFile(join(folder, "frame.html"), document);
}
