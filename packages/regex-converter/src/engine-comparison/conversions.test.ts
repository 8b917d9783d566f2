import { REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { compareConversions } from "./compare-conversions.ts";
import { loadEngines } from "./engine-runs.ts";
import { readTestPatterns } from "./test-patterns.ts";

const patterns = readTestPatterns();
const run = await loadEngines();

/** `npm run compare -w @sievelab/regex-converter` goes through all targets; each pattern has a third of them here. */
const isInSample = (index: number, target: RegexFlavor) =>
  (index + REGEX_FLAVORS.indexOf(target)) % 3 === 0;

test.each(["loose", "exact"] as const)(
  "both engines find the same wherever a %s conversion is called exact",
  (mode) => {
    const { differences, counts } = compareConversions(patterns, run, mode, isInSample);
    expect(differences).toEqual([]);
    expect(counts.size).toBe(REGEX_FLAVORS.length * (REGEX_FLAVORS.length - 1));
  },
);
