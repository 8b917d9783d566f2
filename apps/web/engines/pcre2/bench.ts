/*
 * Builds a native program from the PCRE2 library units and `glue.c`, and compares it with the
 * built WebAssembly module. Two patterns join the shared ones: one in Unicode mode, and one that
 * backtracks over words when no semicolon follows.
 */
import {
  LIBRARY_FLAGS,
  LIBRARY_UNITS,
  readLibrary,
  recipe,
} from "../../../../engines/pcre2/recipe.ts";
import { type Comparison, PATTERNS } from "../../../../engines/shared/bench-comparison.ts";
import { buildNative, compareWithNative } from "../../../../engines/shared/bench-native.ts";
import { loadTestEngine, match } from "./test-engine.ts";

/** Compares the engine with the same sources compiled by gcc. */
export async function bench(): Promise<Comparison[]> {
  const program = await buildNative({
    engine: "pcre2",
    recipe,
    readLibrary,
    units: [...LIBRARY_UNITS, "glue.c"],
    flags: LIBRARY_FLAGS,
    benchFolder: import.meta.dirname,
  });
  const engine = loadTestEngine();
  return compareWithNative({
    name: "PCRE2",
    command: [program],
    // `match` leaves debugging and step counting off unless told otherwise, so neither adds to the
    // work.
    findMatches: (pattern, text) => match(engine, [pattern, "g", text]).packedMatchResult,
    patterns: {
      ...PATTERNS,
      "words in Unicode mode": "(*UTF)(*UCP)\\w+",
      "a way to go back at each word": "([a-z]+ )+[a-z]+;",
    },
  });
}
