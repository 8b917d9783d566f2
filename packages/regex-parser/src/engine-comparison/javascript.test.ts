/*
 * Judges one list of JavaScript patterns with the parser and with the RegExp of the Node that runs
 * the test, and expects no disagreement. The list goes through three times: without flags, with u
 * and with v. Both sides get the same flags, and the parser is also told which newer features this
 * Node accepts.
 */
import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { javascriptRegexTokenizers } from "../grammars/javascript.ts";
import { listDisagreements, listPatterns } from "./disagreements.ts";
import javascriptPatterns from "./javascript.txt?raw";

function findEngineError(pattern: string, flags: string): string | undefined {
  try {
    // The constructor throws for a pattern or a flag that it refuses, so building the object is
    // the whole check.
    new RegExp(pattern, flags);
    return undefined;
  } catch (error) {
    return String(error);
  }
}

/** What the engine of this Node has of the features that came last. */
const featureFlags = {
  javascript: {
    modifierGroups: findEngineError("(?i:a)", "") === undefined,
    duplicateNamedSubpatterns: findEngineError("(?<n>a)|(?<n>b)", "") === undefined,
  },
};

const grammar = { tokenizers: javascriptRegexTokenizers() };

test.each(["", "u", "v"])("finds an error where the engine does, flags: %j", (flags) => {
  const disagreements = listDisagreements({
    flavor: "javascript",
    flags,
    patterns: listPatterns(javascriptPatterns),
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "javascript", flags, featureFlags }).errors,
    findEngineError: (pattern) => findEngineError(pattern, flags),
  });
  expect(disagreements).toEqual([]);
});
