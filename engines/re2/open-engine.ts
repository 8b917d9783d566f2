/*
 * Compiles the WebAssembly program once and hands over a factory that starts an RE2 engine from
 * it, with matching and substitution on top.
 */
import { compileModule } from "../shared/built-files.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { replaceMatches } from "../shared/replace-matches.ts";
import { startModule } from "../shared/start-module.ts";
import { findMatches } from "./find-matches.ts";
import { createRe2Engine } from "./re2-engine.ts";

export async function openEngine() {
  const program = await compileModule(new URL("../built/re2.wasm", import.meta.url));
  return createRenewedEngine(() => createRe2Engine(startModule(program)), {
    match: findMatches,
    // Replacing works on the packed matches alone, so RE2 is asked only to search.
    substitute: (engine, payload, options) =>
      replaceMatches(findMatches(engine, payload), payload, options),
  });
}
