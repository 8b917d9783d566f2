import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Comparison } from "../bench/comparison.ts";
import { buildOnce, compareWithNative } from "../bench/native.ts";
import { openEngine } from "./open-engine.ts";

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
  return compareWithNative({
    name: ".NET",
    command: ["mono", program],
    engine: await openEngine(),
    flavor: "dotnet",
    rival: "native Mono",
  });
}
