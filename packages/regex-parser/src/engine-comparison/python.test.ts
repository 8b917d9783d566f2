/*
 * Compares the parser's errors with those of Python's own re module, which runs in Pyodide, for
 * three sets of flags.
 */
import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { pythonRegexTokenizers } from "../grammars/python.ts";
import { listDisagreements, listPatterns } from "./disagreements.ts";
import pythonPatterns from "./python.txt?raw";
import { loadPythonEngine } from "./python-engine.ts";

const grammar = { tokenizers: pythonRegexTokenizers() };
const engine = await loadPythonEngine();

/**
 * These hold line feeds, so they can't stand in a list with one pattern to a line. In the first,
 * the parenthesis belongs to a comment under x, but is unbalanced without that flag.
 */
const patternsOfSeveralLines = ["a # b )\n c", "a # b \\\n )", "a\n* b\n(?#\n)+", "[\n# a]\n{2}"];

test.each(["", "x", "a"])("finds an error where the engine does, flags: %j", (flags) => {
  const disagreements = listDisagreements({
    flavor: "python",
    flags,
    patterns: [...listPatterns(pythonPatterns), ...patternsOfSeveralLines],
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "python", flags, delimiter: "" }).errors,
    findEngineError: (pattern) => engine.findError(pattern, flags),
  });
  expect(disagreements).toEqual([]);
});
