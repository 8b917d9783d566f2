/*
 * Compares the errors that the parser finds in Java patterns with refusals recorded from the real
 * engine, so the test itself runs no Java. Patterns and refusals come from two text files, and the
 * test passes when no disagreement is left.
 */
import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { javaRegexTokenizers } from "../grammars/java.ts";
import { listDisagreements, listPatterns, recordedJudge } from "./disagreements.ts";
// Java 17 refused these.
import refusals from "./java.refused.txt?raw";
import javaPatterns from "./java.txt?raw";

const grammar = { tokenizers: javaRegexTokenizers() };

test("finds an error where the engine does", () => {
  const patterns = listPatterns(javaPatterns);
  const disagreements = listDisagreements({
    flavor: "java",
    flags: "",
    patterns,
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "java", delimiter: "" }).errors,
    findEngineError: recordedJudge(patterns, refusals),
  });
  expect(disagreements).toEqual([]);
});
