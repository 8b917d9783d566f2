/*
 * Compiles rust.wasm once and opens a renewable engine on it, translating match and substitution
 * payloads into calls of the Rust engine's run functions.
 */
import { compileModule } from "../shared/built-files.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { createRustEngine } from "./rust-engine.ts";
import { createRustModule, rustRenewal } from "./rust-module.ts";

export async function openEngine() {
  const program = await compileModule(new URL("../built/rust.wasm", import.meta.url));
  return createRenewedEngine(
    () => createRustEngine(createRustModule(program)),
    {
      match: ({ runMatch }, { regex, flags, delimiter, testString }) => ({
        packedMatchResult: runMatch(regex, flags, delimiter, testString),
      }),
      substitute: (
        { runReplace, runReplaceList },
        { regex, flags, delimiter, testString, substString },
        { extractionMode },
      ) => {
        // Extraction returns the expanded replacements alone, the other run the whole text with
        // the replacements in place.
        const run = extractionMode ? runReplaceList : runReplace;
        return run(regex, flags, delimiter, testString, substString);
      },
    },
    rustRenewal,
  );
}
