import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Comparison } from "../../../../engines/shared/bench-comparison.ts";
import { buildOnce, compareWithNative } from "../../../../engines/shared/bench-native.ts";
import { findMatches } from "./find-matches.ts";
import { loadTestEngine } from "./test-engine.ts";
import { warmUp } from "./warm-up.ts";

const SOURCE = join(import.meta.dirname, "bench-native.cs");

/**
 * Compares finding all matches with Mono, whose regular expressions are of an older make: the .NET that
 * the engine is from does not come with Debian.
 */
export async function bench(): Promise<Comparison[]> {
  const program = await buildOnce("DotNet", readFileSync(SOURCE, "utf8"), async (folder) => {
    execFileSync("mcs", ["-optimize", `-out:${join(folder, "program")}`, SOURCE]);
    return "program";
  });
  const helpers = await loadTestEngine();
  await warmUp(helpers);
  return compareWithNative({
    name: ".NET",
    command: ["mono", program],
    findMatches: (regex, testString) =>
      findMatches(helpers, { regex, testString, flags: "g", delimiter: '"""' }),
    rival: "native Mono",
  });
}
