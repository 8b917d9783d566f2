/*
 * Compares the errors that the parser finds in PCRE patterns with those that the engine reports on
 * compiling them, and expects no disagreement. The list shared with PCRE2 is judged here too,
 * before the patterns of this flavour alone.
 */
import { expect, test } from "vitest";
import { loadTestEngine } from "../../../../apps/web/engines/pcre/test-engine.ts";
import { parseWith } from "../families/test-parser.ts";
import { pcreRegexTokenizers } from "../grammars/pcre.ts";
import { compilingJudge, listDisagreements, listPatterns } from "./disagreements.ts";
import ownPatterns from "./pcre.txt?raw";
import sharedPatterns from "./pcre2.txt?raw";

// The engine that the application's worker runs.
const engine = loadTestEngine();
const grammar = { tokenizers: pcreRegexTokenizers() };
const featureFlags = { pcre: { utfMode: 16, callouts: false } } as const;

test("finds an error where the engine does", () => {
  const disagreements = listDisagreements({
    flavor: "pcre",
    flags: "",
    patterns: [...listPatterns(sharedPatterns), ...listPatterns(ownPatterns)],
    // The parser needs a delimiter that no pattern holds; a line feed can't occur in patterns that
    // are listed one to a line.
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "pcre", featureFlags, delimiter: "\n" }).errors,
    findEngineError: compilingJudge((pattern) => engine.compilePattern(pattern, "")),
  });
  expect(disagreements).toEqual([]);
});
