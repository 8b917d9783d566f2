import { expect, test } from "vitest";
import { substitute as substituteDotnet } from "../../../../apps/web/engines/dotnet/substitute.ts";
import { loadTestEngine as loadDotnet } from "../../../../apps/web/engines/dotnet/test-engine.ts";
import { substitute as substituteJava } from "../../../../apps/web/engines/java/substitute.ts";
import { substitute as substituteJavaScript } from "../../../../apps/web/engines/javascript/substitute.ts";
import { substitute as substitutePcre2 } from "../../../../apps/web/engines/pcre2/substitute.ts";
import { loadTestEngine } from "../../../../apps/web/engines/pcre2/test-engine.ts";
import { substitute as substitutePosix } from "../../../../apps/web/engines/posix/substitute.ts";
import { loadTestEngine as loadPosixEngine } from "../../../../apps/web/engines/posix/test-engine.ts";
import { loadTestEngine as loadPython } from "../../../../apps/web/engines/python/test-engine.ts";
import { parseRegex, parseSubstitution } from "../parse.ts";
import { createSubstitutionParserOptions } from "../queries/substitution-options.ts";
import { listErrors } from "../test-parser.ts";
import { expandReplacement } from "./expand-replacement.ts";
import { readList } from "./patterns.ts";
import dotnetReplacements from "./replacements/dotnet.txt?raw";
import javaReplacements from "./replacements/java.txt?raw";
import javascriptReplacements from "./replacements/javascript.txt?raw";
import pcre2Replacements from "./replacements/pcre2.txt?raw";
import posixReplacements from "./replacements/posix.txt?raw";
import pythonReplacements from "./replacements/python.txt?raw";

const pcre2 = await loadTestEngine();
const posix = loadPosixEngine();
const withPython = await loadPython();
const dotnet = await loadDotnet();

const testString = "-abcd-";
const match = { before: "-a", groups: ["bc", "b", undefined, "c"], after: "d-" };

const payload = (regex: string, substString: string) => ({
  regex,
  flags: "",
  testString,
  substString,
  delimiter: "/",
});

test.each([
  {
    flavor: "javascript",
    pattern: "(?<n>b)(x)?(c)",
    list: javascriptReplacements,
    substitute: (pattern: string, replacement: string) =>
      substituteJavaScript(payload(pattern, replacement)).result,
  },
  {
    flavor: "pcre2",
    pattern: "(?<n>b)(x)?(c)",
    list: pcre2Replacements,
    substitute: (pattern: string, replacement: string) =>
      substitutePcre2(pcre2, payload(pattern, replacement), {
        flavor: "pcre2",
        extractionMode: false,
      }).result,
  },
  {
    flavor: "posix_ere",
    pattern: "(b)(x)?(c)",
    list: posixReplacements,
    substitute: (pattern: string, replacement: string) =>
      substitutePosix(posix, payload(pattern, replacement), { flavor: "posix_ere" }).result,
  },
  {
    flavor: "java",
    pattern: "(?<n>b)(x)?(c)",
    list: javaReplacements,
    substitute: (pattern: string, replacement: string) =>
      substituteJava(payload(pattern, replacement), { extractionMode: false }).result,
  },
  {
    flavor: "dotnet",
    // Named groups have the last numbers.
    pattern: "(b)(x)?(?<n>c)",
    list: dotnetReplacements,
    substitute: (pattern: string, replacement: string) =>
      substituteDotnet(dotnet, payload(pattern, replacement), { flavor: "dotnet" }).result,
  },
  {
    flavor: "python",
    pattern: "(?P<n>b)(x)?(c)",
    list: pythonReplacements,
    substitute: (pattern: string, replacement: string) =>
      withPython((python) => python.runReplace(pattern, "", testString, replacement)).result,
  },
] as const)("$flavor inserts what the parser says", ({ flavor, pattern, list, substitute }) => {
  const { status, tables } = parseRegex(pattern, { flavor, flags: "" }).state;
  const names = Object.fromEntries(tables.subpatternByName);
  const { captureGroupCount } = status;
  const options = createSubstitutionParserOptions({
    flavor,
    flags: "",
    captureGroupCount,
    ...tables,
  });

  function expand(replacement: string): string {
    const { tokens } = parseSubstitution(replacement, options);
    const errors = listErrors(tokens);
    if (errors.length > 0) throw new Error(errors.join(", "));
    return match.before + expandReplacement(tokens, { ...match, names }) + match.after;
  }

  const disagreements = readList(list).flatMap((line) => {
    const [replacement = "", reason] = line.split("\t");
    const parser = attempt(() => expand(replacement));
    const engine = attempt(() => substitute(pattern, replacement));
    const agree = parser.result === engine.result;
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
