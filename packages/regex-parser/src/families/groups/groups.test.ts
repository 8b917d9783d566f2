/*
 * Parses short patterns and checks what the group tokenizers leave behind: the tree of tokens, the
 * errors, the group numbers and the scope that holds at a given place. Errors are compared as
 * strings made of a token's text and its error code. Tokens are looked up by their start offset in
 * the pattern, so the numbers in these tests are character positions unless they index the token
 * list.
 */
import { expect, test } from "vitest";
import { isGroupToken } from "../../frame/tokens.ts";
import { parsePattern, tokenAt } from "../../test-parser.ts";

// The empty strings are the invisible alternators that start the pattern and the group. Token 0
// owns "a", both parentheses and "d" (1, 2, 7, 8), while the opener owns its two alternatives (3,
// 5).
test("the flat list of tokens is a tree of alternatives", () => {
  const { tokens } = parsePattern("a(b|c)d");
  const outline = tokens.map((token) => {
    const children = "children" in token ? (token.children ?? []) : [];
    return [token.type, token.string, children.map((child) => tokens.indexOf(child))];
  });
  expect(outline).toEqual([
    ["alternator", "", [1, 2, 7, 8]],
    ["text", "a", []],
    ["group", "(", [3, 5]],
    ["alternator", "", [4]],
    ["text", "b", []],
    ["alternator", "|", [6]],
    ["text", "c", []],
    ["group", ")", []],
    ["text", "d", []],
  ]);
  const [opener, closer] = tokens.filter(isGroupToken);
  expect(opener?.closeGroup).toBe(closer);
  expect(closer?.openGroup).toBe(opener);
});

// An error on a complete opener shows up again at its closer, while an incomplete opener reports
// once. A DEFINE group takes a single alternative, so its first "|" is already one too many.
test.each([
  ["a)b", [") GROUP_CLOSING_PARENTHESIS_UNMATCHED"]],
  ["(a", ["( GROUP_INCOMPLETE"]],
  ["(?<ab", ["(?<ab GROUP_NAME_CLOSING_DELIMITER_MISSING"]],
  ["(?<>x)", ["(?<> GROUP_NAME_MISSING", ") GROUP_NAME_MISSING"]],
  ["(?<1a>x)", ["(?<1a> GROUP_NAME_STARTS_WITH_DIGIT", ") GROUP_NAME_STARTS_WITH_DIGIT"]],
  ["(?<n>a)(?<n>b)", ["(?<n> GROUP_NAME_DUPLICATE", ") GROUP_NAME_DUPLICATE"]],
  ["(?<n>a)(?<m>b)", []],
  ["(?(DEFINE)a|b)", ["| ALTERNATOR_TOO_MANY"]],
])("finds the errors of %s", (pattern, errors) => {
  expect(parsePattern(pattern).errors).toEqual(errors);
});

// The name stops at "+" with no ">" after it, so the opener never reaches the parent stack and the
// ")" finds no group to close.
test("an incomplete opener opens nothing and takes no number", () => {
  const { state, tokens } = parsePattern("(?<ab+x)");
  expect(state.status.captureGroupCount).toBe(0);
  expect(tokens.at(-1)?.kind).toBe("unmatched");
});

// The ")" at 1 pops the pattern's alternative, leaving "b" at 2 an orphan. The "|" at 3 pushes a
// new alternative, which becomes the parent of "c" at 4.
test("a top-level alternative after a stray parenthesis has its parent again", () => {
  const { tokens } = parsePattern("a)b|c");
  expect(tokenAt(tokens, 2).parent).toBeUndefined();
  expect(tokenAt(tokens, 4).parent?.string).toBe("|");
});

// The limit is checked against the groups already open: the 250th opener sees 249 and passes, the
// 251st sees 250 and fails. It is pushed all the same, so the closers bring the depth back to 0.
test("groups nest up to 250 deep; deeper ones work in spite of their error", () => {
  const nested = (depth: number) => parsePattern(`${"(".repeat(depth)}a${")".repeat(depth)}`);
  expect(nested(250).errors).toEqual([]);
  const { errors, state } = nested(251);
  expect(errors).toEqual(["( GROUP_NESTING_TOO_DEEP", ") GROUP_NESTING_TOO_DEEP"]);
  expect(state.context.groupDepth).toBe(0);
});

// In the second pattern the first alternative takes 2 and 3, then the count falls back to 1 and
// "(d)" takes 2 again. The widest alternative holds two groups, so the count ends at 3 and "(e)"
// gets 4.
test.each([
  ["(?|(a)|(b)(c))(d)", [1, 1, 2, 3]],
  ["(a)(?|(?<x>b)(c)|(d))(e)", [1, 2, 3, 2, 4]],
  ["(?|(a)|(?|(b)|(c)(d)))(e)", [1, 1, 1, 2, 3]],
  ["(?|(a)|(?<n>b))(c)", [1, 1, 2]],
])("the alternatives of a branch reset in %s share their numbers", (pattern, numbers) => {
  const { state, tokens } = parsePattern(pattern);
  const groupNumbers = tokens.flatMap((token) =>
    token.type === "group" && token.groupNumber !== undefined ? [token.groupNumber] : [],
  );
  expect(groupNumbers).toEqual(numbers);
  expect(state.status.captureGroupCount).toBe(Math.max(...numbers));
});

test("groups count as defined up to the end of the outermost DEFINE", () => {
  const { state } = parsePattern("(?(DEFINE)(a)(?(DEFINE)(b))(c))(d)");
  expect(state.tables.definedSubpatterns).toEqual([1, 2, 3]);
});

// The offsets are "a", "b", "c" and "d". A "|" leaves the current flags alone; the ")" restores
// them.
test("a flag set inside a group holds for its later alternatives and ends with it", () => {
  const { tokens } = parsePattern("(a(?i)b|c)d");
  const flagsAt = (start: number) => tokenAt(tokens, start).stateData.flags.current;
  expect([1, 6, 8, 10].map(flagsAt)).toEqual([[], ["i"], ["i"], []]);
});

// Each pair is read at "a", "b", "c" and "d". The inner lookahead overwrites `hasActiveLookbehind`
// with false, and its close brings back true.
test("a lookahead hides the lookbehind around it", () => {
  const { tokens } = parsePattern("(?<=a(?=b)c)d");
  const scopeAt = (start: number) => {
    const { hasActiveLookbehind, insideAssertion } = tokenAt(tokens, start).stateData.context;
    return [hasActiveLookbehind, insideAssertion];
  };
  expect([4, 8, 10, 12].map(scopeAt)).toEqual([
    [true, true],
    [false, true],
    [true, true],
    [false, false],
  ]);
});

test.each([
  ["pcre2", true],
  ["javascript", false],
] as const)("%s says whether a lookahead takes a quantifier", (flavor, isAllowed) => {
  const { errors } = parsePattern("(?=a)*", { flavor });
  expect(errors).toEqual(isAllowed ? [] : [`* QUANTIFIER_TARGET_NOT_QUANTIFIABLE`]);
});

// With lookbehinds off, "(?<" is read as a named group's opening text. No name can start with "=",
// so the opener stays incomplete and the ")" is unmatched.
test("without its feature, a lookbehind is a group whose name is missing", () => {
  const featureFlags = { javascript: { lookbehind: false } };
  const { errors } = parsePattern("(?<=a)", { flavor: "javascript", featureFlags });
  expect(errors).toEqual(["(?< GROUP_NAME_MISSING", ") GROUP_CLOSING_PARENTHESIS_UNMATCHED"]);
});
