/*
 * Checks Java's own rules through whole parses: the errors for broken patterns, blanks and
 * comments in extended mode, and the effect of flag U on shorthands and word boundaries.
 */
import { expect, it } from "vitest";
import { parsePattern, tokenAt } from "../test-parser.ts";

const parse = (pattern: string, flags = "") => parsePattern(pattern, { flavor: "java", flags });

// An expected error is the text of the token that carries it, a space and the code. 65536 is one
// above the greatest bound that a quantifier may have.
it.each([
  ["[\\b]", "\\b CHAR_CLASS_TOKEN_NOT_ALLOWED"],
  ["a{", "{ TOKEN_CHARACTER_NOT_ALLOWED"],
  ["a{65536}", "{65536} QUANTIFIER_TOO_LARGE"],
  ["(?<=(ab)+)c", "+ JAVA_QUANTIFIER_LOOKBEHIND_UNBOUNDED"],
  ["(?<=a+?)b", "+? JAVA_QUANTIFIER_LOOKBEHIND_UNBOUNDED"],
  ["(?<=(ab|c){2})d", "{2} JAVA_QUANTIFIER_LOOKBEHIND_GROUP_INVALID"],
  ["(a)(?<=\\1)", "\\1 JAVA_REFERENCE_LOOKBEHIND_NOT_ALLOWED"],
  ["(a)[\\1]", "\\1 JAVA_BACKREFERENCE_CHAR_CLASS_NOT_ALLOWED"],
  ["\\k<n>(?<n>a)", "\\k<n> JAVA_BACKREFERENCE_TARGET_NOT_DEFINED"],
  ["(?<a_b>x)", "(?<a_b> JAVA_GROUP_NAME_INVALID"],
  ["(?<1a>x)", "(?<1a> GROUP_NAME_STARTS_WITH_DIGIT"],
  ["\\0", "\\0 TOKEN_SYNTAX_UNSUPPORTED"],
  ["\\y", "\\y ESCAPE_UNRECOGNIZED"],
  ["(?x)[a- ]", "- JAVA_CHAR_CLASS_RANGE_CLOSING_TOKEN_NOT_ALLOWED"],
])("says what is wrong with %s", (pattern, error) => {
  expect(parse(pattern).errors).toContain(error);
});

it("extended mode ignores blanks and comments in classes too", () => {
  // The first "]" belongs to the comment, which runs to the line end, so the class stays open
  // until the last one and the range goes from "a" to "z".
  const { errors, tokens } = parse("[a - #c]\nz]", "x");
  expect(errors).toEqual([]);
  expect(tokenAt(tokens, 3)).toMatchObject({
    type: "character-range",
    leftToken: { string: "a" },
    rightToken: { string: "z" },
  });
});

// U+2028 ends a comment like a line feed does, until "(?d)" leaves the line feed as the
// terminator.
it.each([
  ["#a\u2028b", "#a"],
  ["#a\0b", "#a"],
  ["(?d)#a\u2028b\nc", "#a\u2028b"],
])("the comment in %j ends with the line, or before the character zero", (pattern, comment) => {
  const { tokens } = parse(pattern, "x");
  expect(tokens.find(({ type }) => type === "comment")?.string).toBe(comment);
});

it("flag U brings u along and makes shorthands know all scripts", () => {
  const { tokens } = parse("\\w(?U)\\w(?-U)\\w\\b");
  // The numbers are offsets in the pattern: the three "\w" start at 0, 6 and 13, and "\b" at 15,
  // where U is switched off again.
  const matchesUnicode = [0, 6, 13, 15].map((start) => tokenAt(tokens, start));
  expect(matchesUnicode).toMatchObject([
    { matchesUnicode: false, stateData: { flags: { current: [] } } },
    { matchesUnicode: true, stateData: { flags: { current: ["U", "u"] } } },
    { matchesUnicode: false, stateData: { flags: { current: [] } } },
    { matchesUnicode: true },
  ]);
});
