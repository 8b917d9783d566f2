// biome-ignore-all lint/suspicious/noTemplateCurlyInString: many flavours write group references like this.
import { describe, expect, it } from "vitest";
import type { RegexFlavor } from "../frame/flavors.ts";
import type { ParserOptions } from "../frame/state.ts";
import type { Token } from "../frame/tokens.ts";
import { parseRegex, parseSubstitution } from "../parse.ts";
import { listErrors } from "../test-parser.ts";

const { raw } = String;

/** Parses a replacement for the groups of a pattern. */
function parse(
  flavor: RegexFlavor,
  pattern: string,
  replacement: string,
  options: Partial<ParserOptions> = {},
): readonly Token[] {
  const { status, tables } = parseRegex(pattern, { flavor, flags: "", ...options }).state;
  const { captureGroupCount } = status;
  const { subpatternNames, subpatternByNumber } = tables;
  const overrideState = {
    status: { captureGroupCount },
    tables: { subpatternNames, subpatternByNumber },
  };
  return parseSubstitution(replacement, { flavor, flags: "", ...options, overrideState }).tokens;
}

/** Lists what the tokens are; text stands as it is, unless it is an error. */
function list(tokens: readonly Token[]): string[] {
  return tokens
    .filter(({ string }) => string !== "")
    .map((token) => {
      const [error] = listErrors([token]);
      if (error) return error;
      return token.type === "text" ? token.string : `${token.kind} ${token.string}`;
    });
}

const groups = (count: number) => "(a)".repeat(count);

it.each<[flavor: RegexFlavor, pattern: string, replacement: string, tokens: string[]]>([
  ["pcre2", groups(2), "$007", ["$007 BACKREFERENCE_NUMBER_OUT_OF_RANGE"]],
  ["pcre2", groups(12), raw`\12`, [raw`numeric \12`]],
  ["pcre2", groups(11), raw`\12`, [raw`octal \12`]],
  ["pcre2", "a", "$+", ["$+ PCRE2_TEXT_INSERTION_CAPTURE_GROUP_MISSING"]],
  ["pcre2", "(a)", "$+{n}", ["$+{n} PCRE2_SUBSTITUTION_PERL_NAMED_REFERENCE_UNSUPPORTED"]],
  [
    "pcre2",
    "a",
    "${n:-b}",
    ["${n:- CONDITIONAL_REFERENCE_TARGET_MISSING", "b", "} CONDITIONAL_REFERENCE_TARGET_MISSING"],
  ],

  ["pcre", "(a)", raw`$0$$\u$1`, ["$", "0", "$", "$", raw`\u`, "numeric $1"]],
  ["pcre", "(a)", raw`\g<0>`, [raw`\g<0> BACKREFERENCE_NUMBER_OUT_OF_RANGE`]],

  ["javascript", "(a)", "$10", ["numeric $1", "0"]],
  ["javascript", groups(10), "$10", ["numeric $10"]],

  ["golang", "(a)", "$0", ["full-match $0"]],
  ["golang", "(a)", "$1x", ["$1x BACKREFERENCE_TARGET_MISSING"]],
  ["golang", "(a)", "$0x", ["$0x BACKREFERENCE_TARGET_MISSING"]],
  ["golang", "(a)", "$0é", ["$0é BACKREFERENCE_TARGET_MISSING"]],
  ["golang", "(a)", "$01", ["$ TOKEN_CHARACTER_NOT_ALLOWED", "0", "1"]],
  [
    "golang",
    "(a)",
    raw`\101\12`,
    [raw`octal \101`, raw`\12 GOLANG_ESCAPE_OCTAL_DIGIT_COUNT_INVALID`],
  ],

  ["java", groups(12), "$123", ["numeric $12", "3"]],
  ["java", groups(5), "$0012", ["numeric $001", "2"]],
  [
    "java",
    "a",
    raw`\$$$`,
    [raw`\$`, "$ TOKEN_CHARACTER_NOT_ALLOWED", "$ TOKEN_CHARACTER_NOT_ALLOWED"],
  ],
  ["java", "a", raw`\x`, [raw`\x ESCAPE_UNRECOGNIZED`]],

  ["dotnet", "(a)", "$1$2${1}${x}", ["numeric $1", "$", "2", "numeric ${1}", "$", "{", "x", "}"]],
  ["dotnet", "(?<x>a)(?<5>b)", "${x}$5$4", ["named ${x}", "numeric $5", "$", "4"]],
  ["dotnet", "(a)", "$99999999999", ["$99999999999 BACKREFERENCE_NUMBER_OUT_OF_RANGE"]],

  [
    "rust",
    "(?<n>a)",
    "$n$1${1}$1a",
    ["named $n", "numeric $1", "numeric ${1}", "$1a BACKREFERENCE_TARGET_MISSING"],
  ],
  [
    "rust",
    "a",
    raw`\x7F\x80\d`,
    [raw`hex \x7F`, raw`\x80 ESCAPE_HEX_VALUE_TOO_LARGE`, raw`\d ESCAPE_SUBSTITUTION_NOT_ALLOWED`],
  ],

  [
    "posix_ere",
    "(a)",
    raw`$MATCHES$00\12\c`,
    ["full-match $MATCH", "E", "S", "full-match $00", raw`numeric \1`, "2", raw`\c`],
  ],
  ["posix_bre", "a", "$+{a-b}", ["$+{a-b} BACKREFERENCE_TARGET_MISSING"]],
  ["posix_bre", "a", "a\\", ["a", "\\"]],
])("%s with %s reads %s", (flavor, pattern, replacement, tokens) => {
  expect(list(parse(flavor, pattern, replacement))).toEqual(tokens);
});

it("leaves named references of JavaScript's old engines to plain text", () => {
  const featureFlags = { javascript: { namedGroups: false } };
  expect(list(parse("javascript", "a", "$<a>", { featureFlags }))).toEqual([..."$<a>"]);
});

it("reports the quote that ends a replacement of Go or Rust", () => {
  for (const flavor of ["golang", "rust"] as const) {
    expect(list(parse(flavor, "a", 'b"', { delimiter: '"' }))).toEqual([
      "b",
      '" TOKEN_DELIMITER_UNESCAPED',
    ]);
  }
});

it("records the case in force at each token", () => {
  const tokens = parse("pcre2", "a", raw`\Ua\ub\Ec`);
  const cases = tokens.map(({ string, stateData }) => [string, stateData.transformer.textCase]);
  expect(cases).toEqual([
    [raw`\U`, undefined],
    ["a", "uppercase"],
    [raw`\u`, "uppercase"],
    ["b", "uppercase"],
    [raw`\E`, "uppercase"],
    ["c", undefined],
  ]);
});

describe("conditionals", () => {
  it("hold a text on either side of the colon", () => {
    const tokens = parse("pcre2", "(a)", "${1:+yes:no}");
    const [opener] = tokens;
    if (opener?.type !== "group") throw new Error("The conditional is missing");
    expect(opener).toMatchObject({
      string: "${1:+",
      reference: 1,
      referenceType: "numeric",
      hasImplicitElseBranch: false,
    });
    const texts = opener.children?.map((child) =>
      "children" in child ? child.children?.map(({ string }) => string).join("") : undefined,
    );
    expect(texts).toEqual(["yes", "no"]);
    expect(opener.closeGroup === tokens.at(-1)).toBe(true);
  });

  it.each([
    ["${1:+a:b:c}", [": ALTERNATOR_TOO_MANY"]],
    ["${1:+a", ["${1:+ GROUP_INCOMPLETE"]],
    ["{a:b}${1:+{}", ["{ TOKEN_CHARACTER_NOT_ALLOWED"]],
    [`${"${1:+".repeat(10)}a${"}".repeat(10)}`, []],
  ])("%s", (replacement, errors) => {
    expect(listErrors(parse("pcre2", groups(2), replacement))).toEqual(errors);
  });

  it("nest ten levels deep", () => {
    const tokens = parse("pcre2", "(a)", `${"${1:+".repeat(11)}a${"}".repeat(11)}`);
    expect(listErrors(tokens)).toEqual([
      "${1:+ PCRE2_SUBSTITUTION_CONDITIONAL_NESTING_TOO_DEEP",
      "} PCRE2_SUBSTITUTION_CONDITIONAL_NESTING_TOO_DEEP",
    ]);
    expect(tokens.filter(({ error }) => error)[0]?.position.start).toBe(50);
  });
});
