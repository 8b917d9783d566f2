/*
 * Builds the native program first, then opens the WebAssembly engine and hands both to the shared
 * comparison, with two patterns added to the common ones.
 */
import { type Comparison, PATTERNS } from "../bench/comparison.ts";
import { buildNative, compareWithNative } from "../bench/native.ts";
import { openEngine } from "./open-engine.ts";
import { LIBRARY_FLAGS, LIBRARY_UNITS, readLibrary, recipe } from "./source/recipe.ts";

/** Compares the engine with the same sources compiled by gcc. */
export async function bench(): Promise<Comparison[]> {
  const program = await buildNative({
    engine: "pcre2",
    recipe,
    readLibrary,
    units: [...LIBRARY_UNITS, "glue.c"],
    flags: LIBRARY_FLAGS,
  });
  // The verbs (*UTF) and (*UCP) switch Unicode on from inside the pattern, so it needs no u flag.
  return compareWithNative({
    name: "PCRE2",
    command: [program],
    engine: await openEngine(),
    flavor: "pcre2",
    patterns: {
      ...PATTERNS,
      "words in Unicode mode": "(*UTF)(*UCP)\\w+",
      "a way to go back at each word": "([a-z]+ )+[a-z]+;",
    },
  });
}
