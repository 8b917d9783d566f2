import type { Comparison } from "../bench/comparison.ts";
import { buildNative, compareWithNative } from "../bench/native.ts";
import { openEngine } from "./open-engine.ts";
import { LIBRARY_FLAGS, LIBRARY_UNITS, readLibrary, recipe } from "./source/recipe.ts";

/** Compares the engine with the library as it is, which natively recurses on the call stack. */
export async function bench(): Promise<Comparison[]> {
  const program = await buildNative({
    engine: "pcre",
    recipe,
    readLibrary,
    units: [...LIBRARY_UNITS, "glue.c"],
    flags: LIBRARY_FLAGS,
  });
  return compareWithNative({
    name: "PCRE",
    command: [program],
    engine: await openEngine(),
    flavor: "pcre",
  });
}
