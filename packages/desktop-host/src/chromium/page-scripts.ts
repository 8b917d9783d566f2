import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import type { BridgeSettings } from "./wire.ts";

const folder = new URL("./in-page/", import.meta.url);

/** The script of the page that frames a window's views. */
export function buildFrameScript(): Promise<string> {
  return bundle(`import ${JSON.stringify(fileURLToPath(new URL("frame/frame.ts", folder)))};`);
}

export function readFrameFile(path: "/frame.html" | "/frame.css"): Promise<string> {
  return readFile(new URL(`frame${path}`, folder), "utf8");
}

const bridges = new Map<string, Promise<string>>();

/** The script that runs in a view before the page's own, with the shell's bridge script inside. */
export async function buildBridgeScript(path: string, settings: BridgeSettings): Promise<string> {
  const hostBridge = fileURLToPath(new URL("bridge/bridge.ts", folder));
  const script =
    bridges.get(path) ??
    bundle(`
      import { startBridge } from ${JSON.stringify(hostBridge)};
      import startShell from ${JSON.stringify(path)};
      startBridge(settings, startShell);
    `);
  bridges.set(path, script);
  return `((settings) => {${await script}})(${JSON.stringify(settings)})`;
}

async function bundle(entry: string): Promise<string> {
  // Loaded while the browser starts, which need not wait for it.
  const { build } = await import("esbuild");
  const { outputFiles } = await build({
    stdin: { contents: entry, resolveDir: fileURLToPath(folder), loader: "ts" },
    bundle: true,
    write: false,
    format: "iife",
    target: "chrome120",
  });
  return outputFiles[0]!.text;
}
