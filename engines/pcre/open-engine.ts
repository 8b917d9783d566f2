/*
 * Compiles the PCRE WebAssembly program and wraps it in an engine whose match and substitute runs
 * both rest on the same match finder.
 */
import { compileModule } from "../shared/built-files.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { replaceMatches } from "../shared/replace-matches.ts";
import { startModule } from "../shared/start-module.ts";
import { findMatches } from "./find-matches.ts";
import { createPcreEngine } from "./pcre-engine.ts";

export async function openEngine() {
  const program = await compileModule(new URL("../built/pcrelib.wasm", import.meta.url));
  return createRenewedEngine(() => createPcreEngine(startModule(program)), {
    match: findMatches,
    // PCRE has no substitute call, so the matches are found first, uncounted, and then replaced.
    substitute: (engine, payload, options) =>
      replaceMatches(findMatches(engine, payload, { calculateSteps: false }), payload, options),
  });
}
