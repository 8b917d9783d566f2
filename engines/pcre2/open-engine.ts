import { compileModule } from "../shared/built-files.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { findMatches } from "./find-matches.ts";
import { createPcre2Engine, getErrorText } from "./pcre2-engine.ts";
import { startPcre2Module } from "./pcre2-module.ts";
import { substitute } from "./substitute.ts";

export { getErrorText };

/** A program that is bundled for Node names the file, since its own place does not lead there. */
export async function openEngine(file = new URL("../built/pcre2lib.wasm", import.meta.url)) {
  const program = await compileModule(file);
  return createRenewedEngine(() => createPcre2Engine(startPcre2Module(program)), {
    match: findMatches,
    substitute,
  });
}
