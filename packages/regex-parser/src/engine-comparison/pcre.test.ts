import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { pcreRegexTokenizers } from "../grammars/pcre.ts";
import { listDisagreements, listPatterns } from "./disagreements.ts";
import refusals from "./pcre.refused.txt?raw";
import ownPatterns from "./pcre.txt?raw";
import sharedPatterns from "./pcre2.txt?raw";

const grammar = { tokenizers: pcreRegexTokenizers() };
const featureFlags = { pcre: { utfMode: 16, callouts: false } } as const;

test("finds an error where the engine does", () => {
  const patterns = [...listPatterns(sharedPatterns), ...listPatterns(ownPatterns)];
  const judged = new Set(patterns);
  const messages = new Map(
    listPatterns(refusals).map((line): [string, string] => {
      const [pattern = "", message = ""] = line.split("\t");
      return [pattern, message];
    }),
  );
  const disagreements = listDisagreements({
    flavor: "pcre",
    flags: "",
    patterns,
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "pcre", featureFlags, delimiter: "\n" }).errors,
    findEngineError(pattern) {
      if (!judged.has(pattern)) throw new Error(`The engine has not judged ${pattern}`);
      return messages.get(pattern);
    },
  });
  expect(disagreements).toEqual([]);
});
