import { expect, test } from "vitest";
import { parseRegex } from "../parse.ts";
import { listErrors } from "../test-parser.ts";

const { raw } = String;

function parse(pattern: string, flags = "u", delimiter = "#") {
  return parseRegex(pattern, { flavor: "rust", flags, delimiter });
}

test.each([
  ".",
  raw`\W`,
  "[^a]",
  raw`\xFF`,
  raw`\u00E9`,
  "é",
  raw`\p{L}`,
  raw`[\x{100}]`,
  "[[:^alpha:]]",
])("%s needs Unicode mode", (pattern) => {
  expect(parse(pattern).patternError).toBe(false);
  expect(parse(`(?u:${pattern})`, "").patternError).toBe(false);
  const errors = listErrors(parse(`(?-u:${pattern})`).tokens);
  expect(errors).toEqual([expect.stringMatching(/ RUST_TOKEN_UNICODE_MODE_REQUIRED$/)]);
});

test.each([
  [raw`\b{start`, [raw`\b{start RUST_WORD_BOUNDARY_CLOSING_BRACE_MISSING`]],
  [raw`\b{foo}`, ["{ TOKEN_CHARACTER_NOT_ALLOWED"]],
  ["[a~~]", ["~~ CHAR_CLASS_SYMMETRIC_DIFFERENCE_MISPLACED"]],
  ["a{70000}", ["{70000} QUANTIFIER_TOO_LARGE"]],
  ["a{300}{300}", ["{300} QUANTIFIER_TOO_LARGE"]],
  ["a{2}{3,1}", ["{3,1} QUANTIFIER_RANGE_OUT_OF_ORDER"]],
  [raw`\x{D800}`, [raw`\x{D800} ESCAPE_HEX_SURROGATE_NOT_ALLOWED`]],
  [raw`\Z`, [raw`\Z ESCAPE_UNRECOGNIZED`]],
  ["(?i-i)", ["(?i-i) FLAG_DUPLICATE_DEFINITION"]],
])("says what is wrong with %s", (pattern, errors) => {
  expect(listErrors(parse(pattern).tokens)).toEqual(errors);
});

test.each([
  ["a{2}{3}", [[6, 6]]],
  ["a{0}*", [[0, 0]]],
  [
    "a{2,3}+{4}",
    [
      [2, Number.POSITIVE_INFINITY],
      [8, Number.POSITIVE_INFINITY],
    ],
  ],
  ["a*??", [[0, Number.POSITIVE_INFINITY]]],
  ["a*?", []],
  ["(?x)a* ?", [[0, Number.POSITIVE_INFINITY]]],
  ["(?x)a{2} ?", []],
])("quantifiers behind the first in %s multiply it", (pattern, bounds) => {
  const { tokens, patternError } = parse(pattern);
  const multipliers = tokens.filter((token) => token.type === "quantifier-multiplier");
  expect(multipliers.map(({ derivedFrom, derivedTo }) => [derivedFrom, derivedTo])).toEqual(bounds);
  expect(tokens.find((token) => token.type === "quantifier")?.multiplierTokens).toEqual(
    multipliers,
  );
  expect(patternError).toBe(false);
});

test.each([
  [raw`\b`, "both"],
  [raw`\<`, "start"],
  [raw`\b{end}`, "end"],
  [raw`\b{start-half}`, "start-half"],
])("%s matches at a word's side: %s", (pattern, matches) => {
  expect(parse(pattern).tokens[1]).toMatchObject({ kind: "word-boundary", matches });
});

test.each([
  ["#", `a"b#["]`, []],
  ["#", `a"#`, ['"#']],
  ["#", raw`[\"#]`, [raw`\"#`]],
  ["##", `a"#`, []],
  ['"', raw`a["]\"`, ['"', raw`\"`]],
])(
  "no backslash hides the end of a raw string with delimiter %s: %s",
  (delimiter, pattern, ends) => {
    const errors = ends.map((end) => `${end} TOKEN_DELIMITER_UNESCAPED`);
    expect(listErrors(parse(pattern, "u", delimiter).tokens)).toEqual(errors);
  },
);

test("a comment ends before the end of the raw string", () => {
  const { tokens } = parse('a # b "#', "ux");
  expect(tokens.map(({ string }) => string)).toEqual(["", "a", " ", "# b ", '"#']);
});
