/*
 * Checks the Python grammar through the shared test parser: first the error reported for faulty
 * patterns, then how digits after a backslash decide between a reference and an octal escape.
 */
import { expect, it } from "vitest";
import { parsePattern, tokenAt } from "../test-parser.ts";

const parse = (pattern: string, flags = "") => parsePattern(pattern, { flavor: "python", flags });

// Each expected string is the text of the offending token, a space and the error code, so a row
// also fixes where the error is placed.
it.each([
  ["a(?i)", "(?i) PYTHON_MODIFIER_POSITION_INVALID"],
  ["(?au)", "(?au) PYTHON_FLAG_ASCII_UNICODE_CONFLICT"],
  ["(?-a:x)", "(?-a: PYTHON_FLAG_ASCII_UNICODE_REMOVAL_NOT_ALLOWED"],
  ["(?i-i:x)", "(?i-i: FLAG_DUPLICATE_DEFINITION"],
  ["(?P=n)(?P<n>a)", "(?P=n) PYTHON_BACKREFERENCE_TARGET_NOT_CLOSED"],
  ["(?<=(a)\\1)", "\\1 PYTHON_BACKREFERENCE_LOOKBEHIND_SAME_ASSERTION"],
  ["(a*)(?<=\\1)", "\\1 REFERENCE_LOOKBEHIND_VARIABLE_WIDTH"],
  ["(?(n)a|b)(?P<n>x)", "(?(n) PYTHON_CONDITIONAL_FORWARD_REFERENCE"],
  ["(?<=(x)(?(1)a|b))", "(?(1) PYTHON_CONDITIONAL_LOOKBEHIND_REFERENCE"],
  ["(?<=a|bc)", "(?<= LOOKBEHIND_VARIABLE_WIDTH"],
  ["(?<=a+)", "+ QUANTIFIER_LOOKBEHIND_VARIABLE_WIDTH"],
  ["a{4294967295}", "{4294967295} QUANTIFIER_TOO_LARGE"],
  ["\\400", "\\400 ESCAPE_OCTAL_VALUE_TOO_LARGE"],
  ["\\e", "\\e ESCAPE_UNRECOGNIZED"],
])("says what is wrong with %s", (pattern, error) => {
  expect(parse(pattern).errors).toContain(error);
});

it("tells references from octal escapes by their digits", () => {
  // Eighteen groups give both "\12" and "\18" a target, so a missing group cannot cause an error
  // here.
  const groups = "(a)".repeat(18);
  const kinds = ["\\12", "\\123", "\\189", "\\01", "[\\1]"].map((text) => {
    const { tokens, errors } = parse(groups + text);
    expect(errors).toEqual([]);
    // The groups take 18 × 3 = 54 characters, so the escape starts at index 54, or at 55 when "["
    // comes first.
    const { type, string } = tokenAt(tokens, groups.length + (text.startsWith("[") ? 1 : 0));
    return `${type} ${string}`;
  });
  expect(kinds).toEqual([
    "backreference \\12",
    "text-escape \\123",
    "backreference \\18",
    "text-escape \\01",
    "text-escape \\1",
  ]);
});
