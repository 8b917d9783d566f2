import { compileModule } from "../shared/built-files.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { spliceReplacements } from "../shared/splice-replacements.ts";
import { startModule } from "../shared/start-module.ts";
import { findMatches } from "./find-matches.ts";
import { createPcreEngine } from "./pcre-engine.ts";

export async function openEngine() {
  const program = await compileModule(new URL("../dist/pcrelib.wasm", import.meta.url));
  return createRenewedEngine(() => createPcreEngine(startModule(program)), {
    match: findMatches,
    substitute: (_, payload, options) => spliceReplacements(payload, options),
  });
}
