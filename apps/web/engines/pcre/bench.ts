/*
 * Builds a native program from the PCRE library units and `glue.c`, and passes its command to the
 * comparison, next to a function that runs the built WebAssembly module in this process.
 */
import {
  LIBRARY_FLAGS,
  LIBRARY_UNITS,
  readLibrary,
  recipe,
} from "../../../../engines/pcre/recipe.ts";
import type { Comparison } from "../../../../engines/shared/bench-comparison.ts";
import { buildNative, compareWithNative } from "../../../../engines/shared/bench-native.ts";
import { loadTestEngine, match } from "./test-engine.ts";

/** Compares the engine with the library as it is, which natively recurses on the call stack. */
export async function bench(): Promise<Comparison[]> {
  const program = await buildNative({
    engine: "pcre",
    recipe,
    readLibrary,
    units: [...LIBRARY_UNITS, "glue.c"],
    flags: LIBRARY_FLAGS,
    benchFolder: import.meta.dirname,
  });
  const engine = loadTestEngine();
  return compareWithNative({
    name: "PCRE",
    command: [program],
    // Step counting is left off, as `match` does by default, so the engine is asked for matches
    // alone.
    findMatches: (pattern, text) => match(engine, [pattern, "g", text]).packedMatchResult,
  });
}
