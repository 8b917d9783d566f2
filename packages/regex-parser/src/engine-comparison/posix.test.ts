import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { posixBreRegexTokenizers, posixEreRegexTokenizers } from "../grammars/posix.ts";
import { listDisagreements, listPatterns, recordedJudge } from "./disagreements.ts";
import breRefusals from "./posix-bre.refused.txt?raw";
import brePatterns from "./posix-bre.txt?raw";
import ereRefusals from "./posix-ere.refused.txt?raw";
import erePatterns from "./posix-ere.txt?raw";

test.each([
  ["posix_ere", posixEreRegexTokenizers, erePatterns, ereRefusals],
  ["posix_bre", posixBreRegexTokenizers, brePatterns, breRefusals],
] as const)("%s finds an error where the engine does", (flavor, listTokenizers, list, refusals) => {
  const grammar = { tokenizers: listTokenizers() };
  const patterns = listPatterns(list);
  const disagreements = listDisagreements({
    flavor,
    flags: "",
    patterns,
    findParserErrors: (pattern) => parseWith(grammar, pattern, { flavor, delimiter: "" }).errors,
    findEngineError: recordedJudge(patterns, refusals),
  });
  expect(disagreements).toEqual([]);
});
