import { fetchPacked } from "../shared/packed-file.ts";
import { type DotnetHelpers, type DotnetScript, startDotnetHelpers } from "./dotnet-helpers.ts";

const FOLDER = "../../../../engines/dist/dotnet/";
const urls = import.meta.glob<string>("../../../../engines/dist/dotnet/*", {
  query: "?url",
  import: "default",
  eager: true,
});

/** Scripts are loaded by their address, all other files come packed. */
function locate(name: string): string | Promise<Response> {
  const scriptUrl = urls[FOLDER + name];
  if (scriptUrl) return scriptUrl;
  const type = name === "dotnet.native.wasm" ? "application/wasm" : "application/octet-stream";
  return fetchPacked(urls[`${FOLDER}${name}.packed`]!, type);
}

/** Loads the engine for a worker; each worker has one of its own. */
export async function loadDotnetHelpers(): Promise<DotnetHelpers> {
  const script: DotnetScript = await import(/* @vite-ignore */ urls[`${FOLDER}dotnet.js`]!);
  return startDotnetHelpers(script, locate);
}
