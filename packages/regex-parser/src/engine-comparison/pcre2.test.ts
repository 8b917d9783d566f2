import { expect, test } from "vitest";
import { loadTestEngine } from "../../../../apps/web/engines/pcre2/test-engine.ts";
import { parseWith } from "../families/test-parser.ts";
import { pcre2RegexTokenizers } from "../grammars/pcre2.ts";
import { listDisagreements, listPatterns } from "./disagreements.ts";
import patterns from "./pcre2.txt?raw";

// The engine that the application's workers run, with the options that they give it.
const engine = await loadTestEngine();
const grammar = { tokenizers: pcre2RegexTokenizers() };
const featureFlags = { pcre2: { utfMode: 16, callouts: false } } as const;

function findEngineError(pattern: string, flags: string): string | undefined {
  try {
    engine.compilePattern(pattern, flags, { mode: "match" });
    return undefined;
  } catch (error) {
    return String(error);
  }
}

test.each(["", "u"])("finds an error where the engine does, flags: %j", (flags) => {
  const disagreements = listDisagreements({
    flavor: "pcre2",
    flags,
    patterns: listPatterns(patterns),
    // A pattern is one line, so a line feed is a delimiter that none of them holds.
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flags, featureFlags, delimiter: "\n" }).errors,
    findEngineError: (pattern) => findEngineError(pattern, flags),
  });
  expect(disagreements).toEqual([]);
});
