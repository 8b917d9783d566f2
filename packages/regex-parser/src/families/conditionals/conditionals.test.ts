/*
 * Runs whole patterns through the parser as Python and as .NET, and checks what conditionals leave
 * behind. The tables pair a pattern with the error texts, condition or group numbers expected of
 * it. An error text is the token's string followed by its code, so a row also fixes where a token
 * ends. Some tests then read the final parser state, whose depth counters must be back at zero and
 * whose tables must agree with the tokens.
 */
import { expect, test } from "vitest";
import { isGroupToken } from "../../frame/tokens.ts";
import { parsePattern, tokenAt } from "../../test-parser.ts";

const parsePython = (pattern: string) => parsePattern(pattern, { flavor: "python", flags: "" });
const parseDotnet = (pattern: string, flags = "") =>
  parsePattern(pattern, { flavor: "dotnet", flags });

test.each([
  ["(x)(?(1)a|b)", []],
  ["(?P<x>x)(?(x)a|b)", []],
  ["(?(1)a|b)", "(?(1) CONDITIONAL_REFERENCE_NUMBER_OUT_OF_RANGE"],
  ["(?(x)a|b)", "(?(x) CONDITIONAL_REFERENCE_TARGET_MISSING"],
  ["(?()a)", "(?() CONDITIONAL_CONDITION_MISSING"],
  ["(?(1", "(?(1 CONDITIONAL_CONDITION_CLOSING_PARENTHESIS_MISSING"],
  ["(x)(?(1)a|b|c)", "| ALTERNATOR_TOO_MANY"],
])("finds the error of the condition in %s", (pattern, error) => {
  // A row with an empty list flattens to no errors at all, while a row with a text compares the
  // first error only.
  const { errors, state } = parsePython(pattern);
  // The closing parenthesis repeats its opener's error.
  expect(errors.slice(0, 1)).toEqual([error].flat());
  // Holds for the unclosed "(?(1" too, because the depth is raised only for a complete reference
  // condition.
  expect(state.context.conditionalDepth).toBe(0);
});

test.each([
  ["(a)(?(1)a|b)", "backreference"],
  ["(?<n>x)(?(n)a|b)", "backreference"],
  ["(?(?=a)b|c)", "positive-lookahead (?="],
  ["(?(?<!a)b|c)", "negative-lookbehind (?<!"],
  ["(?(a+)b|c)", "positive-lookahead ("],
  // A name that no earlier group has, and one with more text behind it, are expressions.
  ["(?(n)a|b)(?<n>x)", "positive-lookahead ("],
  ["(?(a?=b)c|d)", "positive-lookahead ("],
])(".NET reads the condition of %s as what it is", (pattern, expected) => {
  const { errors, state, tokens } = parseDotnet(pattern);
  expect(errors).toEqual([]);
  const conditional = tokens.filter(isGroupToken).find(({ kind }) => kind === "conditional");
  const condition = conditional?.condition;
  // A lookaround condition is linked as a token of its own; a reference has no such token, so its
  // condition type is shown instead.
  expect(condition ? `${condition.kind} ${condition.string}` : conditional?.conditionType).toBe(
    expected,
  );
  expect([state.context.conditionDepth, state.context.conditionalDepth]).toEqual([0, 0]);
});

// Offset 5 is the "a" inside the lookahead and offset 8 the "b" behind the refused "*", so the
// depth must fall at the ")" between them.
test("a condition cannot be repeated, and is left at its parenthesis", () => {
  const { errors, tokens } = parseDotnet("(?(?=a)*b)");
  expect(errors).toEqual(["* QUANTIFIER_TARGET_NOT_QUANTIFIABLE"]);
  const conditionDepthAt = (start: number) =>
    tokenAt(tokens, start).stateData.context.conditionDepth;
  expect([conditionDepthAt(5), conditionDepthAt(8)]).toEqual([1, 0]);
});

// Only the first error counts, and undefined means that there is none. Balancing targets may
// follow later, as "b" does in "(?<a-b>x)(?<b>y)".
test.each([
  ["(?(1)a|b)", "(?(1) CONDITIONAL_REFERENCE_NUMBER_OUT_OF_RANGE"],
  ["(?(1a)x)", "(?(1a) DOTNET_CONDITIONAL_REFERENCE_MALFORMED"],
  ["(?(ab", "(?(ab CONDITIONAL_CONDITION_CLOSING_PARENTHESIS_MISSING"],
  ["(?(", "(? GROUP_INCOMPLETE"],
  ["(?<01>x)", "(?<01> DOTNET_GROUP_NAME_INVALID"],
  ["(?<1a>x)", "(?<1a> DOTNET_GROUP_NAME_INVALID"],
  ["(?<2147483648>x)", "(?<2147483648> DOTNET_GROUP_NAME_INVALID"],
  ["(?<2147483647>x)", undefined],
  ["(?<a-b>x)", "(?<a-b> DOTNET_BALANCING_GROUP_TARGET_NAME_UNKNOWN"],
  ["(?<a-b>x)(?<b>y)", undefined],
  ["(?'-b'x)(?'b'y)", undefined],
  ["(a)(b)(?<-3>x)", "(?<-3> DOTNET_BALANCING_GROUP_TARGET_NUMBER_OUT_OF_RANGE"],
  ["(a)(b)(?<-2>x)", undefined],
  ["(?<a-b", "(?<a-b GROUP_NAME_CLOSING_DELIMITER_MISSING"],
  ["(?<-", "(?<- GROUP_NAME_CLOSING_DELIMITER_MISSING"],
])("finds the first .NET error of %s", (pattern, error) => {
  expect(parseDotnet(pattern).errors[0]).toBe(error);
});

test.each(["(?(?=a)b)", "(?(a+)b)", "(?<a>x)(?<-a>b)", "(x)(?(1)b)"])(
  "without backtracking, .NET refuses %s",
  (pattern) => {
    expect(parseDotnet(pattern).errors).toEqual([]);
    expect(parseDotnet(pattern, "N").errors[0]).toContain(
      "DOTNET_TOKEN_NON_BACKTRACKING_NOT_ALLOWED",
    );
  },
);

// In "(a)(?<x>b)(c)(?<2>d)" the plain groups take 1 and 2, "(?<2>d)" shares 2 with "(c)", and "x"
// gets the next free number, 3.
test.each([
  ["(?<x>a)(b)", { 1: 1, 2: "x" }],
  ["(a)(?<x>b)(c)(?<2>d)", { 1: 1, 2: "2", 3: "x" }],
  ["(?<x>a)(?<x>b)(?<y>c)", { 1: "x", 2: "y" }],
  ["(?<y-x>a)(?<x>b)", { 1: "y", 2: "x" }],
  ["(?<2>a)(?<x>b)(?<y>c)", { 1: "x", 2: "2", 3: "y" }],
  // The lookaround condition keeps the next plain group from capturing, but its number stays taken.
  ["(?(?=a)b|c)(d)(?<x>e)", { 1: 1, 2: "x" }],
  ["(?(a+)b|c)(d)", { 1: 1 }],
])("numbers the .NET groups of %s", (pattern, expected) => {
  const { state, tokens } = parseDotnet(pattern);
  const { subpatternByNumber, subpatternByName, tokenBySubpattern } = state.tables;
  expect(subpatternByNumber).toEqual(expected);
  expect(state.status.captureGroupCount).toBe(Object.keys(expected).length);
  // Looking a named group up by number and by name must give the same token object. The default of
  // 0 makes a group left without a number fail, since numbering starts at 1.
  for (const token of tokens.filter(isGroupToken)) {
    const { subpattern, groupNumber = 0 } = token;
    if (subpattern === undefined) continue;
    expect(subpatternByName.get(subpattern)).toBe(groupNumber);
    expect(tokenBySubpattern.get(groupNumber)).toBe(tokenBySubpattern.get(subpattern));
  }
});
