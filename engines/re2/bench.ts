/*
 * Builds a native program from the recipe and library units of RE2, then has compareWithNative set
 * it against the opened WebAssembly engine, with patterns in the golang flavor.
 */
import type { Comparison } from "../bench/comparison.ts";
import { buildNative, compareWithNative } from "../bench/native.ts";
import { openEngine } from "./open-engine.ts";
import { LIBRARY_FLAGS, LIBRARY_UNITS, readLibrary, recipe } from "./source/recipe.ts";

/** Compares the engine with the same sources compiled by gcc. */
export async function bench(): Promise<Comparison[]> {
  const program = await buildNative({
    engine: "re2",
    recipe,
    readLibrary,
    units: LIBRARY_UNITS,
    flags: ["-std=c++17", ...LIBRARY_FLAGS],
  });
  return compareWithNative({
    name: "RE2",
    command: [program],
    engine: await openEngine(),
    flavor: "golang",
  });
}
