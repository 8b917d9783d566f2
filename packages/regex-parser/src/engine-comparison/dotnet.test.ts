/*
 * Holds the parser's verdicts on a list of .NET patterns against recorded refusals, so no engine
 * has to run.
 */
import { expect, test } from "vitest";
import { numberDotnetNamedGroups } from "../families/conditionals/index.ts";
import { parseWith } from "../families/test-parser.ts";
import { dotnetRegexTokenizers } from "../grammars/dotnet.ts";
import { listDisagreements, listPatterns, recordedJudge } from "./disagreements.ts";
// .NET 10 refused these.
import refusals from "./dotnet.refused.txt?raw";
import dotnetPatterns from "./dotnet.txt?raw";

/**
 * .NET numbers named groups after the unnamed ones: in (?<n>a)(b), b is 1 and n is 2.
 */
const grammar = { tokenizers: dotnetRegexTokenizers(), finalize: numberDotnetNamedGroups };

test("finds an error where the engine does", () => {
  const patterns = listPatterns(dotnetPatterns);
  const disagreements = listDisagreements({
    flavor: "dotnet",
    flags: "",
    patterns,
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "dotnet", delimiter: "" }).errors,
    findEngineError: recordedJudge(patterns, refusals),
  });
  // A known difference that no longer differs is listed too, and fails the test.
  expect(disagreements).toEqual([]);
});
