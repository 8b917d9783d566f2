import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { posixBreRegexTokenizers, posixEreRegexTokenizers } from "../grammars/posix.ts";
import { listDisagreements, listPatterns } from "./disagreements.ts";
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
  const messages = new Map(
    refusals.split("\n").map((line) => {
      const [pattern = "", message] = line.split("\t");
      return [pattern, message];
    }),
  );
  const disagreements = listDisagreements({
    flavor,
    flags: "",
    patterns,
    findParserErrors: (pattern) => parseWith(grammar, pattern, { flavor, delimiter: "" }).errors,
    findEngineError(pattern) {
      if (!patterns.includes(pattern)) throw new Error(`The engine has not judged ${pattern}`);
      return messages.get(pattern);
    },
  });
  expect(disagreements).toEqual([]);
});
