/*
 * Replays the recorded replacements through the engine of each flavour and expects the same
 * results, with null where the engine throws.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { openEngine } from "../open-engine.ts";
import { substitute } from "../shared/test-runs.ts";
import recorded from "./recorded.json";

const flavors = Object.entries(recorded.flavors) as [
  RegexFlavor,
  { pattern: string; flags: string; results: Record<string, string | null> },
][];

test.each(flavors)(
  "%s replaces as the language's own programs do",
  async (flavor, { pattern, flags, results }) => {
    const engine = await openEngine(flavor);
    const replace = (by: string) => {
      try {
        return substitute(engine, [pattern, flags, recorded.text, by], { flavor }).result;
      } catch {
        // Any throw counts as a refusal, since the record holds no reason.
        return null;
      }
    };
    // Gathered before comparing, so one failure shows all replacements that differ.
    const replaced = Object.keys(results).map((by) => [by, replace(by)]);
    expect(Object.fromEntries(replaced)).toEqual(results);
  },
);
