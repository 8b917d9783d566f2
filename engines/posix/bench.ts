import type { Comparison } from "../bench/comparison.ts";
import { buildNative, compareWithNative } from "../bench/native.ts";
import { openEngine } from "./open-engine.ts";
import { LIBRARY_FLAGS, readLibrary, readUnicodeSupport, recipe } from "./source/recipe.ts";

/** Compares the engine with the library as it is, compiled by gcc with the same tables of characters. */
export async function bench(): Promise<Comparison[]> {
  const program = await buildNative({
    engine: "posix",
    recipe,
    readLibrary: (folder) => ({ ...readLibrary(folder), ...readUnicodeSupport() }),
    units: [],
    flags: ["-std=c++17", ...LIBRARY_FLAGS],
  });
  return compareWithNative({
    name: "POSIX",
    command: [program],
    engine: await openEngine(),
    flavor: "posix_ere",
  });
}
