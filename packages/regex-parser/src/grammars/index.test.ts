/*
 * Pins down how many tokenizers each flavour's two grammars hold, that a pattern grammar is built
 * once, and that plain letters and digits parse without an error in each flavour.
 */
import { expect, it } from "vitest";
import { numberDotnetNamedGroups } from "../families/conditionals/index.ts";
import { REGEX_FLAVORS } from "../frame/flavors.ts";
import { parseRegex } from "../parse.ts";
import { getRegexGrammar, getSubstitutionGrammar } from "./index.ts";

it.each([
  ["pcre2", 60, 30],
  ["pcre", 53, 10],
  ["javascript", 38, 15],
  ["golang", 26, 15],
  ["python", 35, 10],
  ["java", 40, 10],
  ["dotnet", 42, 16],
  ["rust", 33, 15],
  ["posix_ere", 31, 14],
  ["posix_bre", 20, 14],
] as const)("%s has its %i forms for patterns and %i for replacements", (flavor, regex, other) => {
  // Adding or removing a tokenizer changes these counts, so the table must change with the
  // flavour's list.
  expect(getRegexGrammar(flavor).tokenizers).toHaveLength(regex);
  expect(getSubstitutionGrammar(flavor).tokenizers).toHaveLength(other);
});

it("builds a grammar once and lets only .NET number its groups at the end", () => {
  for (const flavor of REGEX_FLAVORS) {
    const grammar = getRegexGrammar(flavor);
    // This compares identity, so a second call that built an equal grammar would fail.
    expect(getRegexGrammar(flavor)).toBe(grammar);
    expect(grammar.finalize).toBe(flavor === "dotnet" ? numberDotnetNamedGroups : undefined);
    expect(getSubstitutionGrammar(flavor).finalize).toBeUndefined();
  }
  // Both flavours use the same builder for replacements, but each has its own cache entry and so
  // its own object.
  expect(getSubstitutionGrammar("posix_ere")).not.toBe(getSubstitutionGrammar("posix_bre"));
});

it.each(REGEX_FLAVORS)("%s reads letters and digits as themselves", (flavor) => {
  const { tokens, patternError } = parseRegex("abc9", { flavor, flags: "" });
  // The first token stands for the pattern as a whole, so the characters begin at index 1.
  expect(tokens.slice(1).map(({ type, kind, string }) => `${type} ${kind} ${string}`)).toEqual(
    [..."abc9"].map((character) => `text plain ${character}`),
  );
  expect(patternError).toBe(false);
});
