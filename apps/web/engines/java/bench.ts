/*
 * Compares the Java engine, called directly in this process, with a program run by the machine's
 * `java` command, over the shared patterns and two more.
 */
import { join } from "node:path";
import { main } from "../../../../engines/java/index.ts";
import { type Comparison, PATTERNS } from "../../../../engines/shared/bench-comparison.ts";
import { compareWithNative } from "../../../../engines/shared/bench-native.ts";
import { findMatches } from "./find-matches.ts";

/** Compares finding all matches and their groups with the machine's own Java. */
export async function bench(): Promise<Comparison[]> {
  // As the worker does.
  main();
  // Nothing is built first: `java` takes the source file itself and compiles it as it starts, so
  // the command must be installed.
  return compareWithNative({
    name: "Java",
    command: ["java", join(import.meta.dirname, "bench-native.java")],
    findMatches: (regex, testString) => findMatches({ regex, flags: "g", testString }),
    rival: "a warm JVM",
    patterns: {
      ...PATTERNS,
      "words and quotations with escapes": String.raw`\w+|"([^"\\]|\\.)*"`,
      "addresses between word boundaries": String.raw`\b[\w.+-]+@[\w-]+\.[\w.]+\b`,
    },
  });
}
