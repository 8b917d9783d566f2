/*
 * Hands `compareWithNative` a freshly opened engine, a command that runs the neighbouring
 * `bench-native.java` with `java`, and the shared `PATTERNS` with two more spread in behind them,
 * and returns the comparisons it gives.
 */
import { join } from "node:path";
import { type Comparison, PATTERNS } from "../bench/comparison.ts";
import { compareWithNative } from "../bench/native.ts";
import { openEngine } from "./open-engine.ts";

/** Compares finding all matches and their groups with the machine's own Java. */
export async function bench(): Promise<Comparison[]> {
  return compareWithNative({
    name: "Java",
    command: ["java", join(import.meta.dirname, "bench-native.java")],
    engine: await openEngine(),
    flavor: "java",
    rival: "a warm JVM",
    patterns: {
      ...PATTERNS,
      "words and quotations with escapes": String.raw`\w+|"([^"\\]|\\.)*"`,
      "addresses between word boundaries": String.raw`\b[\w.+-]+@[\w-]+\.[\w.]+\b`,
    },
  });
}
