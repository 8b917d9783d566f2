/*
 * Starts the runtime and hands back an engine whose two functions share one set of helpers. The
 * loader's script is imported first, then started with `locate` to find the other files. The
 * warm-up is awaited before the engine is returned, so no request comes in between.
 */
import type { Engine } from "../engine.ts";
import { loadPacked } from "../shared/built-files.ts";
import { type DotnetScript, startDotnetHelpers } from "./dotnet-helpers.ts";
import { findMatches } from "./find-matches.ts";
import { substitute } from "./substitute.ts";
import { warmUp } from "./warm-up.ts";

/** Scripts are loaded by their address, all other files come packed. */
function locate(name: string): string | Promise<Response> {
  if (name.endsWith(".js")) return new URL(`../built/dotnet/${name}`, import.meta.url).href;
  const file = new URL(`../built/dotnet/${name}.packed`, import.meta.url);
  // Browsers compile WebAssembly while it streams in only from a response of this type.
  return loadPacked(file, name.endsWith(".wasm") ? "application/wasm" : undefined);
}

/** Only one engine can be opened in each thread. */
export async function openEngine(): Promise<Engine> {
  const scriptUrl = new URL("../built/dotnet/dotnet.js", import.meta.url).href;
  const script: DotnetScript = await import(/* @vite-ignore */ scriptUrl);
  const helpers = await startDotnetHelpers(script, locate);
  await warmUp(helpers);
  return {
    match: (payload) => ({ packedMatchResult: findMatches(helpers, payload) }),
    substitute: (payload, options) => substitute(helpers, payload, options),
  };
}
