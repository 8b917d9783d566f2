/*
 * Checks that the parser reads replacement texts as the engines do. Each flavour has one pattern
 * with a fixed match, into which the parsed replacement is expanded by hand, while the real engine
 * substitutes in the same test string. The two outcomes are then compared line by line through a
 * list of replacements.
 */
import { expect, test } from "vitest";
import { openEngine } from "../../../../engines/open-engine.ts";
import { substitute } from "../../../../engines/shared/test-runs.ts";
import { parseRegex } from "../parse.ts";
import { parseReplacement } from "../queries/parse-replacement.ts";
import { listErrors } from "../test-parser.ts";
import { expandReplacement } from "./expand-replacement.ts";
import { readList } from "./patterns.ts";
import dotnetReplacements from "./replacements/dotnet.txt?raw";
import javaReplacements from "./replacements/java.txt?raw";
import javascriptReplacements from "./replacements/javascript.txt?raw";
import pcre2Replacements from "./replacements/pcre2.txt?raw";
import posixReplacements from "./replacements/posix.txt?raw";
import pythonReplacements from "./replacements/python.txt?raw";

const testString = "-abcd-";
/**
 * What each pattern below finds in the test string: "-a" stands before the match "bc", and "d-"
 * behind it. Index 0 is the whole match; group 2 is undefined because the optional x takes no
 * part. A change to the string or a pattern must be followed here.
 */
const match = { before: "-a", groups: ["bc", "b", undefined, "c"], after: "d-" };

test.each([
  { flavor: "javascript", pattern: "(?<n>b)(x)?(c)", list: javascriptReplacements },
  { flavor: "pcre2", pattern: "(?<n>b)(x)?(c)", list: pcre2Replacements },
  { flavor: "posix_ere", pattern: "(b)(x)?(c)", list: posixReplacements },
  { flavor: "java", pattern: "(?<n>b)(x)?(c)", list: javaReplacements },
  // Named groups have the last numbers.
  { flavor: "dotnet", pattern: "(b)(x)?(?<n>c)", list: dotnetReplacements },
  { flavor: "python", pattern: "(?P<n>b)(x)?(c)", list: pythonReplacements },
] as const)("$flavor inserts what the parser says", async ({ flavor, pattern, list }) => {
  const realEngine = await openEngine(flavor);
  const patternParse = parseRegex(pattern, { flavor, flags: "" });
  const names = Object.fromEntries(patternParse.state.tables.subpatternByName);

  function expand(replacement: string): string {
    const { tokens } = parseReplacement(replacement, patternParse);
    const errors = listErrors(tokens);
    // Thrown so that a faulty replacement ends like one that the engine refuses: without a result.
    if (errors.length > 0) throw new Error(errors.join(", "));
    return match.before + expandReplacement(tokens, { ...match, names }) + match.after;
  }

  const disagreements = readList(list).flatMap((line) => {
    const [replacement = "", reason] = line.split("\t");
    const parser = attempt(() => expand(replacement));
    const engine = attempt(
      () => substitute(realEngine, [pattern, "", testString, replacement], { flavor }).result,
    );
    // Only results are compared, so two failures agree, both being undefined, whatever their
    // messages say.
    const agree = parser.result === engine.result;
    // A reason behind a tab marks a difference that is expected. Such a line is reported once both
    // sides agree, so outdated reasons come to light; a line without one is reported when they
    // differ.
    return agree === (reason === undefined) ? [] : [{ replacement, parser, engine }];
  });
  expect(disagreements).toEqual([]);
});

function attempt(run: () => string): { result?: string; error?: string } {
  try {
    return { result: run() };
  } catch (error) {
    return { error: String(error) };
  }
}
