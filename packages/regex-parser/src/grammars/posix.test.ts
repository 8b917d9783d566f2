import { describe, expect, it } from "vitest";
import { parsePattern, tokenAt } from "../test-parser.ts";

const { raw } = String;
const parseEre = (pattern: string) => parsePattern(pattern, { flavor: "posix_ere" });
const parseBre = (pattern: string) => parsePattern(pattern, { flavor: "posix_bre" });

const listKinds = ({ tokens }: ReturnType<typeof parsePattern>) =>
  tokens.filter(({ string }) => string !== "").map(({ type, string }) => `${type} ${string}`);

describe("extended patterns", () => {
  it.each([
    [raw`(a)\1`, [raw`\1 POSIX_ERE_BACKREFERENCE_NOT_ALLOWED`]],
    ["a{,2}", ["{ POSIX_QUANTIFIER_INVALID", "} POSIX_QUANTIFIER_INVALID"]],
    ["a{4294967296}", ["{4294967296} QUANTIFIER_TOO_LARGE"]],
    [raw`\x{7FFFFFFF}\x{80000000}`, [raw`\x{80000000} ESCAPE_HEX_VALUE_TOO_LARGE`]],
    [raw`\N`, [raw`\N ESCAPE_CODE_POINT_MISSING`]],
    [raw`\N{abc`, [raw`\N{abc ESCAPE_CLOSING_BRACE_MISSING`]],
    ["[[:foo:]]", ["[:foo:] POSIX_CLASS_UNKNOWN"]],
    ["[[:alpha]", ["[:alpha POSIX_CHAR_CLASS_ELEMENT_CLOSING_DELIMITER_MISSING"]],
    ["[[..]]", ["[..] POSIX_CHAR_CLASS_ELEMENT_NAME_MISSING"]],
    ["[[=a=]-z]", ["- CHAR_CLASS_RANGE_ENDPOINT_INVALID"]],
    ["[a-c-e]", ["- CHAR_CLASS_RANGE_ENDPOINT_INVALID"]],
    ["[a!--b]", ["- POSIX_CHAR_CLASS_RANGE_HYPHEN_MISPLACED"]],
    ["[/]a/b", ["/ TOKEN_DELIMITER_UNESCAPED"]],
  ])("says what is wrong with %s", (pattern, errors) => {
    expect(parseEre(pattern).errors).toEqual(errors);
  });

  it("takes a backslash in brackets for itself, but for shorthands", () => {
    expect(listKinds(parseEre(raw`[\n\w]`))).toEqual([
      "char-class [",
      "text \\",
      "text n",
      raw`meta \w`,
      "char-class ]",
    ]);
  });

  it("knows the value of a collating element of one character", () => {
    const { tokens } = parseEre("[[.a.][.space.]]");
    expect(tokenAt(tokens, 1)).toMatchObject({ name: "a", charCode: 97 });
    expect(tokenAt(tokens, 6)).toMatchObject({ name: "space", charCode: undefined });
  });
});

describe("basic patterns", () => {
  it("keeps the operators behind backslashes", () => {
    expect(listKinds(parseBre(raw`\(a\{2\}\)\1`))).toEqual([
      raw`group \(`,
      "text a",
      raw`quantifier \{2\}`,
      raw`group \)`,
      raw`backreference \1`,
    ]);
    const { errors, tokens } = parseBre("(a|b)+?{2}");
    expect(errors).toEqual([]);
    expect(tokens.slice(1).every(({ type }) => type === "text")).toBe(true);
  });

  it.each([
    ["*a", "text"],
    ["^*a", "text"],
    ["a*", "quantifier"],
  ])("reads the star of %s as %s", (pattern, type) => {
    const { errors, tokens } = parseBre(pattern);
    expect(errors).toEqual([]);
    expect(tokenAt(tokens, pattern.indexOf("*")).type).toBe(type);
  });

  it("reports references without a group and stray braces", () => {
    expect(parseBre(raw`\(a\)\2\}`).errors).toEqual([
      raw`\2 BACKREFERENCE_NUMBER_OUT_OF_RANGE`,
      raw`\} POSIX_QUANTIFIER_INVALID`,
    ]);
  });
});
