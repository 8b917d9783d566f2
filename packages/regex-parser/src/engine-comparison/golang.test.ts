import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { golangRegexTokenizers } from "../grammars/golang.ts";
import { listDisagreements, listPatterns, recordedJudge } from "./disagreements.ts";
// RE2 of 2025 refused these.
import refusals from "./golang.refused.txt?raw";
import golangPatterns from "./golang.txt?raw";

const grammar = { tokenizers: golangRegexTokenizers() };

test("finds an error where the engine does", () => {
  const patterns = listPatterns(golangPatterns);
  const disagreements = listDisagreements({
    flavor: "golang",
    flags: "",
    patterns,
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "golang", delimiter: "`" }).errors,
    findEngineError: recordedJudge(patterns, refusals),
  });
  expect(disagreements).toEqual([]);
});
