/*
 * Sets the WebAssembly engine against `bench-native.py`, which `python3` runs, on the same search.
 * The engine is loaded once, before `compareWithNative` gets the function that searches with it.
 */
import { join } from "node:path";
import type { Comparison } from "../../../../engines/shared/bench-comparison.ts";
import { compareWithNative } from "../../../../engines/shared/bench-native.ts";
import { loadTestEngine } from "./test-engine.ts";

/** Compares finding all matches and their groups with the machine's own Python. */
export async function bench(): Promise<Comparison[]> {
  const withEngine = await loadTestEngine();
  return compareWithNative({
    name: "Python",
    command: ["python3", join(import.meta.dirname, "bench-native.py")],
    findMatches: (pattern, text) => withEngine(({ runMatch }) => runMatch(pattern, "g", text)),
    rival: "a native Python",
  });
}
