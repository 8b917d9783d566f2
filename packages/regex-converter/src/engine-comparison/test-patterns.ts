import { readFileSync } from "node:fs";
import { REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";

/** A pattern with texts that tell whether a conversion of it still matches the same. */
export interface TestPattern {
  regex: string;
  flags: string;
  /** All flavours that can read the pattern when absent. */
  flavor: RegexFlavor | undefined;
  testStrings: string[];
}

const lists = ["everyday", "flavors", "pcre2-tests"];
const flavors: ReadonlySet<string> = new Set(REGEX_FLAVORS);
const breaks: Readonly<Record<string, string>> = { n: "\n", r: "\r", t: "\t" };

/** Reads lists: a line with the pattern between slashes, behind it indented lines with the test strings. */
export function readTestPatterns(
  files: readonly (string | URL)[] = lists.map(
    (list) => new URL(`patterns/${list}.txt`, import.meta.url),
  ),
): TestPattern[] {
  const patterns: TestPattern[] = [];
  for (const file of files) {
    for (const line of readFileSync(file, "utf8").split("\n")) {
      if (line.startsWith("  ")) {
        const testString = line.slice(2).replace(/\\(.)/g, (_, letter) => breaks[letter] ?? letter);
        patterns.at(-1)?.testStrings.push(testString);
        continue;
      }
      const [, flavor, regex, flags] = /^(?:(\w+) )?\/(.*)\/(\w*)$/.exec(line) ?? [];
      if (regex === undefined || flags === undefined) continue;
      patterns.push({
        regex,
        flags,
        flavor: isFlavor(flavor) ? flavor : undefined,
        testStrings: [],
      });
    }
  }
  return patterns;
}

function isFlavor(name: string | undefined): name is RegexFlavor {
  return name !== undefined && flavors.has(name);
}
