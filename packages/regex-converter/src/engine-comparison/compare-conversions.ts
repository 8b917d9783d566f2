import {
  type FeatureFlagsByFlavor,
  getDelimiters,
  parseRegex,
  REGEX_FLAVORS,
  type RegexFlavor,
} from "@sievelab/regex-parser";
import { convertRegex } from "../convert-regex.ts";
import type {
  ConversionMode,
  ConversionStatus,
  PatternConversion,
  PatternText,
} from "../records.ts";
import type { Findings, RunPattern } from "./engine-runs.ts";
import { isKnownDifference } from "./known-differences.ts";
import type { TestPattern } from "./test-patterns.ts";

/** How often each status came out for a source and a target flavour, by both. */
type StatusCounts = Map<string, Record<ConversionStatus, number>>;

export interface Comparison {
  counts: StatusCounts;
  /** Conversions that are called exact, although the two engines find something else. */
  differences: string[];
  /** Those whose reason is known. */
  knownDifferences: string[];
}

/** The engines of this Node, which may lack what came last to the language. */
const featureFlags: FeatureFlagsByFlavor = {
  pcre: { utfMode: 16, callouts: false },
  pcre2: { utfMode: 16, callouts: false },
  javascript: {
    modifierGroups: isJavaScriptPattern("(?i:a)"),
    duplicateNamedSubpatterns: isJavaScriptPattern("(?<n>a)|(?<n>b)"),
  },
};

function isJavaScriptPattern(pattern: string): boolean {
  try {
    return new RegExp(pattern) !== undefined;
  } catch {
    return false;
  }
}

/** Converts each pattern from every flavour that can read it, and has both engines run it. */
export function compareConversions(
  patterns: readonly TestPattern[],
  run: RunPattern,
  mode: ConversionMode,
  isWanted: (index: number, target: RegexFlavor) => boolean = () => true,
): Comparison {
  const counts: StatusCounts = new Map();
  const differences: string[] = [];
  const knownDifferences: string[] = [];
  for (const [index, pattern] of patterns.entries()) {
    for (const source of listSources(pattern)) {
      const expected = pattern.testStrings.map((text) => run(source, text));
      if (expected.some((findings) => typeof findings === "string")) continue;
      for (const targetFlavor of REGEX_FLAVORS) {
        if (targetFlavor === source.flavor || !isWanted(index, targetFlavor)) continue;
        const conversion = convert(source, targetFlavor, mode);
        count(counts, conversion);
        if (conversion.status !== "compatible" && conversion.status !== "converted") continue;
        const place = pattern.testStrings.findIndex((text, at) => {
          const found = run(conversion.target, text);
          // The engine that gives up has no answer to compare.
          if (found === "POSIX_ERROR_COMPLEXITY") return false;
          return (
            describe(expected[at]!, source.flags, conversion) !== describe(found, source.flags)
          );
        });
        if (place < 0) continue;
        const text = pattern.testStrings[place] ?? "";
        const list = isKnownDifference(conversion, text) ? knownDifferences : differences;
        list.push(tellDifference(conversion, text));
      }
    }
  }
  return { counts, differences, knownDifferences };
}

/** The pattern in each flavour that reads it, between a delimiter that leaves it as it is. */
function listSources({ regex, flags, flavor }: TestPattern): PatternText[] {
  return REGEX_FLAVORS.flatMap((each) => {
    if (flavor !== undefined && flavor !== each) return [];
    const delimiters = each === "rust" ? ["####"] : getDelimiters(each);
    for (const delimiter of delimiters) {
      const options = { flavor: each, flags, delimiter, featureFlags };
      const parse = parseRegex(regex, { ...options, invalidFlagsBehavior: "sanitize" });
      const ownFlags = parse.state.flags.initial.join("");
      if (!parse.patternError) return { flavor: each, regex, flags: ownFlags, delimiter };
    }
    return [];
  });
}

function convert(
  source: PatternText,
  targetFlavor: RegexFlavor,
  mode: ConversionMode,
): PatternConversion {
  const { regex, flags, flavor, delimiter } = source;
  return convertRegex(
    { regex, flags, sourceFlavor: flavor, sourceDelimiter: delimiter, featureFlags, mode },
    {
      targetFlavor,
      targetDelimiter: targetFlavor === "rust" ? "####" : getDelimiters(targetFlavor)[0],
    },
  ).pattern;
}

function count(counts: StatusCounts, { source, target, status }: PatternConversion): void {
  const pair = `${source.flavor} ${target.flavor}`;
  const row = counts.get(pair) ?? {
    compatible: 0,
    converted: 0,
    "best-effort": 0,
    incompatible: 0,
  };
  row[status]++;
  counts.set(pair, row);
}

/**
 * Writes findings down to compare them; those of the source with the numbers that its groups have in the target.
 *
 * Behind a match of nothing each engine goes on in its own way, so with flag g such matches don't count.
 */
function describe(findings: Findings, flags: string, conversion?: PatternConversion): string {
  if (typeof findings === "string") return findings;
  const numbers = new Map<number, number>();
  for (const [group, { number }] of conversion?.captures ?? []) {
    if (group.type === "group" && group.groupNumber) numbers.set(group.groupNumber, number);
  }
  return findings
    .filter((groups) => !flags.includes("g") || !isEmpty(groups.get(0)))
    .map((groups) =>
      [...groups]
        .map(([group, range]) => `${numbers.get(group) ?? group}:${range}`)
        .sort()
        .join(" "),
    )
    .join(", ");
}

function isEmpty(range: string | undefined): boolean {
  const [start, end] = range?.split("-") ?? [];
  return start === end;
}

function tellDifference({ source, target }: PatternConversion, text: string): string {
  const write = ({ flavor, regex, flags }: PatternText) => `${flavor} /${regex}/${flags}`;
  return `${write(source)} as ${write(target)} on ${JSON.stringify(text)}`;
}
