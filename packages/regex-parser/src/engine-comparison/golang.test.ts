/*
 * Holds the parser's verdicts on a list of Go patterns against those of the engine, which compiles
 * each pattern during the test.
 */
import { expect, test } from "vitest";
import { loadTestEngine } from "../../../../apps/web/engines/golang/test-engine.ts";
import { parseWith } from "../families/test-parser.ts";
import { golangRegexTokenizers } from "../grammars/golang.ts";
import { compilingJudge, listDisagreements, listPatterns } from "./disagreements.ts";
import golangPatterns from "./golang.txt?raw";

// The engine that the application's worker runs.
const engine = loadTestEngine();
const grammar = { tokenizers: golangRegexTokenizers() };

test("finds an error where the engine does", () => {
  const disagreements = listDisagreements({
    flavor: "golang",
    flags: "",
    patterns: listPatterns(golangPatterns),
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "golang", delimiter: "`" }).errors,
    findEngineError: compilingJudge((pattern) => engine.compilePattern(pattern, "")),
  });
  // Known differences are left out while they last; one that has gone is listed and fails the
  // test.
  expect(disagreements).toEqual([]);
});
