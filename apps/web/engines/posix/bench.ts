import {
  LIBRARY_FLAGS,
  readLibrary,
  readUnicodeSupport,
  recipe,
} from "../../../../engines/posix/recipe.ts";
import type { Comparison } from "../../../../engines/shared/bench-comparison.ts";
import { buildNative, compareWithNative } from "../../../../engines/shared/bench-native.ts";
import { loadTestEngine, match } from "./test-engine.ts";

/** Compares the engine with the library as it is, compiled by gcc with the same tables of characters. */
export async function bench(): Promise<Comparison[]> {
  const program = await buildNative({
    engine: "posix",
    recipe,
    readLibrary: (folder) => ({ ...readLibrary(folder), ...readUnicodeSupport() }),
    units: [],
    flags: ["-std=c++17", ...LIBRARY_FLAGS],
    benchFolder: import.meta.dirname,
  });
  const engine = loadTestEngine();
  return compareWithNative({
    name: "POSIX",
    command: [program],
    findMatches: (pattern, text) => match(engine, [pattern, "g", text]),
  });
}
