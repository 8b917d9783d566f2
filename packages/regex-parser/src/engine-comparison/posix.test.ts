/*
 * Runs the same comparison of parser and engine for both POSIX flavours. Each row of the table
 * brings a flavour, the function that lists its tokenizers and its patterns; one engine serves
 * both and is told the flavour with each pattern.
 */
import { expect, test } from "vitest";
import { loadTestEngine } from "../../../../apps/web/engines/posix/test-engine.ts";
import { parseWith } from "../families/test-parser.ts";
import { posixBreRegexTokenizers, posixEreRegexTokenizers } from "../grammars/posix.ts";
import { compilingJudge, listDisagreements, listPatterns } from "./disagreements.ts";
import brePatterns from "./posix-bre.txt?raw";
import erePatterns from "./posix-ere.txt?raw";

// The engine that the application's workers run.
const engine = loadTestEngine();

// Without the const assertion the flavours would widen to plain strings, and the rows would no
// longer be tuples with a type for each place.
test.each([
  ["posix_ere", posixEreRegexTokenizers, erePatterns],
  ["posix_bre", posixBreRegexTokenizers, brePatterns],
] as const)("%s finds an error where the engine does", (flavor, listTokenizers, patterns) => {
  const grammar = { tokenizers: listTokenizers() };
  const disagreements = listDisagreements({
    flavor,
    flags: "",
    patterns: listPatterns(patterns),
    findParserErrors: (pattern) => parseWith(grammar, pattern, { flavor, delimiter: "" }).errors,
    findEngineError: compilingJudge((pattern) => engine.compilePattern(pattern, "", flavor)),
  });
  expect(disagreements).toEqual([]);
});
