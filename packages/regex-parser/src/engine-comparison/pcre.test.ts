import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { pcreRegexTokenizers } from "../grammars/pcre.ts";
import { listDisagreements, listPatterns, recordedJudge } from "./disagreements.ts";
import refusals from "./pcre.refused.txt?raw";
import ownPatterns from "./pcre.txt?raw";
import sharedPatterns from "./pcre2.txt?raw";

const grammar = { tokenizers: pcreRegexTokenizers() };
const featureFlags = { pcre: { utfMode: 16, callouts: false } } as const;

test("finds an error where the engine does", () => {
  const patterns = [...listPatterns(sharedPatterns), ...listPatterns(ownPatterns)];
  const disagreements = listDisagreements({
    flavor: "pcre",
    flags: "",
    patterns,
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "pcre", featureFlags, delimiter: "\n" }).errors,
    findEngineError: recordedJudge(patterns, refusals),
  });
  expect(disagreements).toEqual([]);
});
