import { expect, test } from "vitest";
import type { FeatureFlags } from "../frame/flavors.ts";
import { parseRegex } from "../parse.ts";
import { listErrors, tokenAt } from "../test-parser.ts";

const { raw } = String;

function parse(flags: string, pattern: string, javascript?: FeatureFlags) {
  return parseRegex(pattern, { flavor: "javascript", flags, featureFlags: { javascript } });
}

test.each([
  ["v", "[a-z--b]", ["-- CHAR_CLASS_SUBTRACTION_MISPLACED"]],
  ["v", "[ab&&c]", ["&& CHAR_CLASS_INTERSECTION_MISPLACED"]],
  [
    "v",
    "[a--b&&c]",
    ["-- CHAR_CLASS_SUBTRACTION_MISPLACED", "&& CHAR_CLASS_INTERSECTION_MISPLACED"],
  ],
  ["v", "[a!!b]", ["! TOKEN_CHARACTER_NOT_ALLOWED"]],
  ["v", "[(]", ["( TOKEN_CHARACTER_NOT_ALLOWED"]],
  ["v", raw`[\d-z]`, ["- TOKEN_CHARACTER_NOT_ALLOWED"]],
  ["u", raw`[\d-z]`, ["- CHAR_CLASS_RANGE_ENDPOINT_INVALID"]],
  ["u", "a]", ["] TOKEN_CHARACTER_NOT_ALLOWED"]],
  ["v", raw`[^\q{ab}]`, [raw`\q{ JAVASCRIPT_CHAR_CLASS_NEGATED_Q_STRING_NOT_ALLOWED`]],
  ["v", raw`[\q{\d}]`, [raw`\d JAVASCRIPT_Q_ESCAPE_TOKEN_NOT_ALLOWED`]],
  [
    "v",
    raw`[\q{\q{a}}]`,
    [raw`\q{ JAVASCRIPT_Q_ESCAPE_TOKEN_NOT_ALLOWED`, "} JAVASCRIPT_Q_ESCAPE_TOKEN_NOT_ALLOWED"],
  ],
  [
    "v",
    raw`[\q{a`,
    ["[ CHAR_CLASS_CLOSING_BRACKET_MISSING", raw`\q{ JAVASCRIPT_Q_ESCAPE_CLOSING_BRACE_MISSING`],
  ],
  ["u", raw`\a`, [raw`\a JAVASCRIPT_ESCAPE_IDENTITY_INVALID`]],
  ["", raw`[\k]`, [raw`\k JAVASCRIPT_ESCAPE_CHAR_CLASS_K_NOT_ALLOWED`]],
  ["u", raw`\01`, [raw`\01 JAVASCRIPT_ESCAPE_LEGACY_OCTAL_UNICODE_NOT_ALLOWED`]],
  ["u", raw`\u{110000}`, [raw`\u{110000} ESCAPE_HEX_VALUE_TOO_LARGE`]],
  ["u", raw`\u{12`, [raw`\u{12 ESCAPE_CLOSING_BRACE_MISSING`]],
  ["", raw`\c1`, [raw`\c1 ESCAPE_CONTROL_CHARACTER_INVALID`]],
  ["u", raw`(a)\2`, [raw`\2 BACKREFERENCE_NUMBER_OUT_OF_RANGE`]],
  ["", raw`(a)\8`, [raw`\8 BACKREFERENCE_NUMBER_OUT_OF_RANGE`]],
])("with flags %j, says what is wrong with %s", (flags, pattern, errors) => {
  expect(listErrors(parse(flags, pattern).tokens)).toEqual(errors);
});

test("a class holds the strings of a disjunction as numbered alternatives", () => {
  const { tokens } = parse("v", raw`[a\q{bc|d|}]`);
  const [opener, closer] = tokens.filter((token) => token.type === "js-char-class-quote");
  const strings = tokens.filter(({ parent }) => parent === opener);
  expect(
    strings.map((string) =>
      string.type === "alternator"
        ? [string.alternativeNumber, string.children.map((child) => child.string).join("")]
        : string.type,
    ),
  ).toEqual([
    [0, "bc"],
    [1, "d"],
    [2, ""],
  ]);
  expect(opener?.closeQEscape).toBe(closer);
  expect(closer?.parent).toBe(tokenAt(tokens, 0));
});

test("a number without a group is an octal escape, and its quantifier repeats what remains last", () => {
  const { tokens } = parse("", raw`(a)\18+`);
  expect(tokenAt(tokens, 3)).toMatchObject({ kind: "octal", string: raw`\1`, charCode: 1 });
  const digit = tokenAt(tokens, 5);
  expect(digit).toMatchObject({ kind: "plain", string: "8" });
  expect(tokens.find((token) => token.type === "quantifier")?.quantifiedToken).toBe(digit);
});

test("two escaped halves are one character only where patterns are read by character", () => {
  const smiley = raw`\uD83D\uDE00`;
  expect(tokenAt(parse("u", smiley).tokens, 0)).toMatchObject({
    kind: "surrogate-pair",
    highBits: "D83D",
    lowBits: "DE00",
    codePoint: 0x1f600,
  });
  expect(parse("", smiley).tokens.map(({ kind }) => kind)).toEqual([
    "pattern",
    "unicode",
    "unicode",
  ]);
});

test.each([
  ["(?<a>x)|(?<a>y)", true],
  ["(?:(?<a>x)|(?<a>y))", true],
  ["(?<a>x)(?<a>y)", false],
  ["((?<a>x)|y)(?<a>z)", false],
  ["(?<a>x(?<a>y)|z)", false],
])("a name may return only in another alternative: %s", (pattern, isSound) => {
  expect(parse("", pattern).patternError).toBe(!isSound);
  expect(parse("", pattern, { duplicateNamedSubpatterns: false }).patternError).toBe(true);
});

test.each([
  ["", "(?<=a)", "lookbehind"],
  ["", "(?<n>a)", "namedGroups"],
  ["", "(?i-:a)", "modifierGroups"],
  ["u", raw`\p{L}`, "unicodeProperties"],
] as const)("with flags %j, reads %s where the engine has the feature", (flags, pattern, name) => {
  expect(parse(flags, pattern).patternError).toBe(false);
  expect(parse(flags, pattern, { [name]: false }).patternError).toBe(true);
});
