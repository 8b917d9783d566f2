/*
 * Checks that a converted replacement inserts the same text as the original. Each replacement
 * first runs in the engine of its source flavour, which gives the expected results. It is then
 * converted together with its pattern to each flavour and run there. Replacements that the source
 * engine refuses and conversions called incompatible are passed over, and the rest must give equal
 * results.
 */
import { readFileSync } from "node:fs";
import { getDelimiters, REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { openEngine } from "../../../../engines/open-engine.ts";
import { convertRegex } from "../convert-regex.ts";
import type { PatternText } from "../records.ts";

const engines = new Map(
  await Promise.all(
    REGEX_FLAVORS.map(async (flavor) => [flavor, await openEngine(flavor)] as const),
  ),
);
/**
 * The first string leaves the optional group unmatched; the second has a match with the x and one
 * without it, so both cases meet in one substitution.
 */
const testStrings = ["abcd", "bxc bc"];

/** The replacements with which the parser is compared with its engines. */
function readReplacements(list: string): string[] {
  const folder = "../../../regex-parser/src/engine-comparison/replacements";
  return readFileSync(new URL(`${folder}/${list}.txt`, import.meta.url), "utf8")
    .split("\n")
    .filter((line) => line !== "" && !line.startsWith("//"))
    .map((line) => line.split("\t")[0] ?? "");
}

/**
 * Serves Go and Rust. In both, "$1x" asks for a group named 1x, unlike "${1}x", which puts an x
 * behind group 1.
 */
const goReplacements = ["$1", `\${1}x`, "$1x", "$n", `\${n}`, "$0", "$$1", "$", "a", "\\\\"];

/** What the engine makes of the test strings, or nothing when it refuses the replacement. */
function substitute(
  { flavor, regex, flags, delimiter = "" }: PatternText,
  substString: string,
): (string | undefined)[] {
  return testStrings.map((testString) => {
    try {
      const payload = { regex, flags, delimiter, testString, substString };
      return engines.get(flavor)?.substitute(payload, { flavor }).result;
    } catch {
      return undefined;
    }
  });
}

// .NET numbers named groups after the unnamed ones, so its name stands on the last group; b, x and
// c are thus 1, 2 and 3 as elsewhere.
test.each<[RegexFlavor, regex: string, replacements: string[]]>([
  ["pcre2", "(?<n>b)(x)?(c)", readReplacements("pcre2")],
  ["javascript", "(?<n>b)(x)?(c)", readReplacements("javascript")],
  ["python", "(?P<n>b)(x)?(c)", readReplacements("python")],
  ["java", "(?<n>b)(x)?(c)", readReplacements("java")],
  ["dotnet", "(b)(x)?(?<n>c)", readReplacements("dotnet")],
  ["posix_ere", "(b)(x)?(c)", readReplacements("posix")],
  ["golang", "(?P<n>b)(x)?(c)", goReplacements],
  ["rust", "(?P<n>b)(x)?(c)", goReplacements],
])(
  "the replacements of %s insert the same wherever they are converted",
  (sourceFlavor, regex, replacements) => {
    const delimiterOf = (flavor: RegexFlavor) =>
      flavor === "rust" ? "####" : (getDelimiters(flavor)[0] ?? "");
    const source = {
      flavor: sourceFlavor,
      regex,
      flags: "g",
      delimiter: delimiterOf(sourceFlavor),
    };
    const differences: string[] = [];
    for (const replacement of replacements) {
      const expected = substitute(source, replacement);
      // One refused test string is enough to leave the replacement out.
      if (expected.includes(undefined)) continue;
      for (const targetFlavor of REGEX_FLAVORS) {
        const { pattern, replacement: converted } = convertRegex(
          { regex, flags: "g", sourceFlavor, sourceDelimiter: source.delimiter, replacement },
          { targetFlavor, targetDelimiter: delimiterOf(targetFlavor) },
        );
        if (!converted || converted.status === "incompatible") continue;
        const found = substitute(pattern.target, converted.target);
        // A refusal by the target's engine joins as an empty text, so two of them give "," and
        // count as a difference from results that hold text.
        if (found.join() === expected.join()) continue;
        differences.push(`${replacement} as ${converted.target} of ${targetFlavor}`);
      }
    }
    expect(differences).toEqual([]);
  },
);
