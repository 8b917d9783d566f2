import { join } from "node:path";
import type { Comparison } from "../bench/comparison.ts";
import { compareWithNative } from "../bench/native.ts";
import { openEngine } from "./open-engine.ts";

/** Compares finding all matches and their groups with the machine's own Python. */
export async function bench(): Promise<Comparison[]> {
  return compareWithNative({
    name: "Python",
    command: ["python3", join(import.meta.dirname, "bench-native.py")],
    engine: await openEngine(),
    flavor: "python",
    rival: "a native Python",
  });
}
