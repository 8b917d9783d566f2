/*
 * Compares the parser's errors on the listed Rust patterns with the real engine's in each flag
 * mode, and expects no disagreement.
 */
import { RRegex } from "rregex";
import { expect, test } from "vitest";
import { parseWith } from "../families/test-parser.ts";
import { rustRegexTokenizers } from "../grammars/rust.ts";
import { listDisagreements, listPatterns } from "./disagreements.ts";
import rustPatterns from "./rust.txt?raw";

const grammar = { tokenizers: rustRegexTokenizers() };

/** The engine has Unicode mode on unless the pattern turns it off. */
const modes = [
  { flags: "u", prefix: "" },
  { flags: "", prefix: "(?-u)" },
  { flags: "ux", prefix: "(?x)" },
];

function findEngineError(pattern: string): string | undefined {
  try {
    new RRegex(pattern).free();
    return undefined;
  } catch (error) {
    // Trailing space goes first, so that a final line break does not leave an empty last line.
    return String(error).trimEnd().split("\n").at(-1);
  }
}

test.each(modes)("finds an error where the engine does, flags: $flags", ({ flags, prefix }) => {
  const disagreements = listDisagreements({
    flavor: "rust",
    flags,
    patterns: listPatterns(rustPatterns),
    findParserErrors: (pattern) =>
      parseWith(grammar, pattern, { flavor: "rust", flags, delimiter: "####" }).errors,
    // The engine gets the mode as an inline group before the pattern, the parser as flags.
    findEngineError: (pattern) => findEngineError(prefix + pattern),
  });
  expect(disagreements).toEqual([]);
});
