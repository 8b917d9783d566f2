/*
 * Builds a native program from the RE2 recipe and passes its command to the comparison, next to a
 * function that finds matches with the built WebAssembly module in this process.
 */
import {
  LIBRARY_FLAGS,
  LIBRARY_UNITS,
  readLibrary,
  recipe,
} from "../../../../engines/re2/recipe.ts";
import type { Comparison } from "../../../../engines/shared/bench-comparison.ts";
import { buildNative, compareWithNative } from "../../../../engines/shared/bench-native.ts";
import { loadTestEngine, match } from "./test-engine.ts";

/** Compares the engine with the same sources compiled by gcc. */
export async function bench(): Promise<Comparison[]> {
  const program = await buildNative({
    engine: "re2",
    recipe,
    readLibrary,
    units: LIBRARY_UNITS,
    flags: ["-std=c++17", ...LIBRARY_FLAGS],
    benchFolder: import.meta.dirname,
  });
  const engine = loadTestEngine();
  return compareWithNative({
    name: "RE2",
    command: [program],
    // The letter g makes `findMatches` ask the module for all matches, not just the first.
    findMatches: (pattern, text) => match(engine, [pattern, "g", text]),
  });
}
