/*
 * Compiles the module once and starts each renewed engine as a fresh instance of it with empty
 * caches of its own, so that no handle of an old instance reaches a new one.
 */
import { compileModule } from "../shared/built-files.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { startModule } from "../shared/start-module.ts";
import { findMatches } from "./find-matches.ts";
import { createPosixEngine } from "./posix-engine.ts";
import { substitute } from "./substitute.ts";

/** One engine for both flavours, which each run names. */
export async function openEngine() {
  const program = await compileModule(new URL("../built/eregex.wasm", import.meta.url));
  return createRenewedEngine(() => createPosixEngine(startModule(program)), {
    match: findMatches,
    substitute,
  });
}
