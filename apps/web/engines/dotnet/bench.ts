import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import {
  type Comparison,
  compareInTurns,
  measure,
  PATTERNS,
  REPEAT,
  TEXT,
} from "../../../../engines/shared/bench-comparison.ts";
import { buildOnce, runNative } from "../../../../engines/shared/bench-native.ts";
import { findMatches } from "./find-matches.ts";
import { startTestHelpers } from "./test-engine.ts";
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
  const helpers = await startTestHelpers();
  await warmUp(helpers);
  const testString = TEXT.repeat(REPEAT);
  const patterns = Object.values(PATTERNS);
  const run = (regex: string) =>
    measure(() => {
      const payload = { regex, testString, flags: "g", delimiter: '"""' };
      return findMatches(helpers, payload).matchGroupOffsets.length - 1;
    });
  return compareInTurns(
    Object.keys(PATTERNS),
    { name: ".NET", run: () => patterns.map(run) },
    {
      name: "native Mono",
      run: () => patterns.map((pattern) => runNative(pattern, "mono", program)),
    },
  );
}
