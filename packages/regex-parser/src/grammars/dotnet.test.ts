/*
 * Checks the .NET grammar through whole parses: which errors a pattern yields, how its groups are
 * numbered, and how flags and the delimiter change the reading. Expected errors pair the token's
 * text with its code.
 */
import { expect, it } from "vitest";
import type { ParserOptions } from "../frame/state.ts";
import { parsePattern, tokenAt } from "../test-parser.ts";

const parse = (pattern: string, options: Partial<ParserOptions> = {}) =>
  parsePattern(pattern, { flavor: "dotnet", ...options });

it.each([
  ["a{2147483648}", "{2147483648} QUANTIFIER_TOO_LARGE"],
  ["(?<01>x)", "(?<01> DOTNET_GROUP_NAME_INVALID"],
  ["(?<>x)", "(?<> GROUP_NAME_MISSING"],
  ["(a)?(?(1)(?i)b|c)", "(?i) DOTNET_MODIFIER_CONDITIONAL_ROOT_NOT_ALLOWED"],
  ["\\k<12>", "\\k<12> BACKREFERENCE_NUMBER_OUT_OF_RANGE"],
  ["\\c1", "\\c1 ESCAPE_CONTROL_CHARACTER_INVALID"],
  ["[a-z-[b]c]", "- CHAR_CLASS_SUBTRACTION_MISPLACED"],
])("says what is wrong with %s", (pattern, error) => {
  expect(parse(pattern).errors).toContain(error);
});

// Unnamed groups count first. In the second pattern `(c)` takes 2, which `(?<2>d)` then shares, so
// `x` gets 3; with flag n `(a)` takes no number and `x` gets 1.
it.each([
  ["(?<x>a)(b)", "", { 1: 1, 2: "x" }],
  ["(a)(?<x>b)(c)(?<2>d)", "", { 1: 1, 2: "2", 3: "x" }],
  ["(a)(?<x>b)", "n", { 1: "x" }],
  ["(?<2147483647>x)(?<y>a)", "", { 1: "y", 2147483647: "2147483647" }],
  ["(?(?=a)(b)|c)(d)(?<x>e)", "", { 1: 1, 2: 2, 3: "x" }],
  // The group around the condition is written out, so the next "(" is the one that does not capture.
  ["(?(?:a)(b)|c)(?<x>e)", "", { 1: 1, 2: "x" }],
  ["(?(?:(a))b|c)(d)", "", { 1: 1, 2: 2 }],
])("numbers the groups of %s as the engine does, flags: %j", (pattern, flags, groups) => {
  const { errors, state } = parse(pattern, { flags });
  expect(errors).toEqual([]);
  expect({ ...state.tables.subpatternByNumber }).toEqual(groups);
});

it.each([
  "(?>a)",
  "(?=a)",
  "(?<!a)",
  "(a)\\1",
  "(?<n>a)\\k<n>",
  `${"(a)".repeat(12)}\\12+`,
  "(a)(?(1)b|c)",
  "(?<n>a)(?<-n>b)",
])("refuses %s in a pattern that is to run without backtracking", (pattern) => {
  // The same pattern has to pass without the flag, or the error below would not prove that N
  // causes it.
  expect(parse(pattern).errors).toEqual([]);
  expect(parse(pattern, { flags: "N" }).errors[0]).toContain(
    "DOTNET_TOKEN_NON_BACKTRACKING_NOT_ALLOWED",
  );
});

// No group 12 exists here, so `\12` is octal: 1 * 8 + 2 = 10. `\400` is 256, whose low byte is 0.
it.each([
  ["\\12+", 10],
  ["\\400", 0],
  ["\\012", 10],
])("reads %s as an octal escape, without backtracking too", (pattern, charCode) => {
  const { errors, tokens } = parse(pattern, { flags: "N" });
  expect(errors).toEqual([]);
  expect(tokenAt(tokens, 0)).toMatchObject({ kind: "octal", charCode });
});

it("takes two double quotes for one where a double quote ends the pattern", () => {
  const { errors, tokens } = parse('""[""]"', { delimiter: '"' });
  expect(errors).toEqual(['" TOKEN_DELIMITER_UNESCAPED']);
  // Offset 3 is the pair inside the brackets; only the single quote at the end is an error.
  expect(tokenAt(tokens, 3)).toMatchObject({ kind: "escaped-literal", charCode: 34 });
  expect(parse('\\""[\\""]', { delimiter: '"' }).errors).toEqual([]);
  expect(parse('\\"', { delimiter: '"' }).errors).toEqual(['\\" TOKEN_DELIMITER_UNESCAPED']);
});
