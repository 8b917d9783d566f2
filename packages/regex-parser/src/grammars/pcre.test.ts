import { expect, test } from "vitest";
import { parseRegex } from "../parse.ts";
import { listErrors } from "../test-parser.ts";

const { raw } = String;

function parse(pattern: string, flags: string) {
  return parseRegex(pattern, { flavor: "pcre", flags });
}

test.each([
  [raw`\N{U+41}`, "", raw`\N{U+41} TOKEN_SYNTAX_UNSUPPORTED`],
  [raw`[\N]`, "", raw`\N TOKEN_SYNTAX_UNSUPPORTED`],
  [raw`\2147483640`, "", raw`\2147483640 TOKEN_NUMBER_TOO_LARGE`],
  [raw`(a)\g-1`, "", raw`\g REFERENCE_NAME_OR_NUMBER_MISSING`],
  [raw`(a)(?<=\1)`, "", raw`\1 PCRE_REFERENCE_LOOKBEHIND_NOT_ALLOWED`],
  [raw`(?<n>a)(?<=\g{n})`, "", raw`\g{n} PCRE_REFERENCE_LOOKBEHIND_NOT_ALLOWED`],
  ["(?<=a?)x", "", "(?<= LOOKBEHIND_VARIABLE_WIDTH"],
  ["(?<=(a){0})x", "", "{0} PCRE_QUANTIFIER_LOOKBEHIND_ZERO_GROUP"],
  ["(?<=(?:)*)x", "", "* PCRE_QUANTIFIER_LOOKBEHIND_UNBOUNDED_ZERO_WIDTH"],
  [raw`(?<=(?1))(\C)`, "u", "(?1) PCRE_META_CODE_UNIT_LOOKBEHIND_NOT_ALLOWED"],
  [raw`[a-\q]`, "", "- PCRE_CHAR_CLASS_RANGE_ESCAPED_LITERAL_UNSAFE"],
  [raw`\u`, "", raw`\u TOKEN_SYNTAX_UNSUPPORTED`],
  [raw`\u`, "X", raw`\u ESCAPE_UNRECOGNIZED`],
  [raw`\q`, "X", raw`\q ESCAPE_UNRECOGNIZED`],
  ["(*LIMIT_DEPTH=10)", "", "(*LIMIT_DEPTH=10) VERB_UNKNOWN"],
  ["(*ACCEPT)?", "", "? QUANTIFIER_TARGET_NOT_QUANTIFIABLE"],
  ["(?^i)", "", "? QUANTIFIER_AFTER_GROUP_OPEN"],
  [`(?<${"n".repeat(33)}>a)`, "", `(?<${"n".repeat(33)}> PCRE_GROUP_NAME_TOO_LONG`],
])("%s with flags %j is reported", (pattern, flags, expected) => {
  const [first] = listErrors(parse(pattern, flags).tokens);
  expect(first).toBe(expected);
});

test.each([
  [raw`\2147483639`, [raw`\214`, ..."7483639"]],
  ["a{,3}", [..."a{,3}"]],
  [raw`\x\x4z`, [raw`\x`, raw`\x4`, "z"]],
  ["(?i-m-s)a", ["(?i-m-s)", "a"]],
  [raw`[\X\q]`, ["[", raw`\X`, raw`\q`, "]"]],
])("%s is sound and has these tokens: %j", (pattern, texts) => {
  const { tokens, patternError } = parse(pattern, "");
  expect(patternError).toBe(false);
  expect(tokens.slice(1).map(({ string }) => string)).toEqual(texts);
});
