import { expect, test } from "vitest";
import type { FeatureFlags } from "../frame/flavors.ts";
import type { Token, TokenOf, TokenType } from "../frame/tokens.ts";
import { parseRegex } from "../parse.ts";
import { listErrors } from "../test-parser.ts";

const { raw } = String;

function parse(pattern: string, flags = "") {
  return parseRegex(pattern, { flavor: "pcre2", flags });
}

function listTokens<T extends TokenType>(pattern: string, type: T): TokenOf<T>[] {
  const isWanted = (token: Token): token is TokenOf<T> => token.type === type;
  return parse(pattern).tokens.filter(isWanted);
}

test.each([
  [raw`[\N]`, raw`\N TOKEN_SYNTAX_UNSUPPORTED`],
  [raw`\N{U+41}`, raw`\N{U+41} TOKEN_SYNTAX_UNSUPPORTED`],
  [raw`\N{LATIN SMALL LETTER A}`, raw`\N{LATIN TOKEN_SYNTAX_UNSUPPORTED`],
  [raw`[\X]`, raw`\X CHAR_CLASS_TOKEN_NOT_ALLOWED`],
  ["[:<:]", "[:<:] POSIX_CLASS_OUTSIDE_CHAR_CLASS"],
  ["[[.a.]]", "[.a.] TOKEN_SYNTAX_UNSUPPORTED"],
  ["[.a", "[.a TOKEN_SYNTAX_UNSUPPORTED"],
  [raw`\o{19}`, raw`\o{1 ESCAPE_CLOSING_BRACE_MISSING`],
  [raw`\x4`, raw`\x ESCAPE_UNRECOGNIZED`],
  [raw`\x{10000}`, raw`\x{10000} ESCAPE_HEX_VALUE_TOO_LARGE`],
  [raw`a\E`, raw`\E QUOTE_END_WITHOUT_START`],
  ["\0", "\0 TOKEN_NULL_BYTE_NOT_ALLOWED"],

  [raw`(a)(b)\g-3`, raw`\g-3 BACKREFERENCE_RELATIVE_OFFSET_OUT_OF_RANGE`],
  [raw`(a)\g{-0}`, raw`\g{-0} BACKREFERENCE_RELATIVE_OFFSET_ZERO`],
  [raw`(a)\g{1`, raw`\g{1 REFERENCE_CLOSING_DELIMITER_MISSING`],
  [raw`\g `, raw`\g REFERENCE_NAME_OR_NUMBER_MISSING`],
  ["(?P=n", "(?P=n REFERENCE_CLOSING_DELIMITER_MISSING"],
  ["(?2)(a)", "(?2) SUBROUTINE_NUMBER_OUT_OF_RANGE"],
  ["(a)(?+1)", "(?+1) SUBROUTINE_RELATIVE_OFFSET_OUT_OF_RANGE"],
  ["(a)(?-0)", "(?-0) SUBROUTINE_RELATIVE_OFFSET_ZERO"],
  ["(?&n)", "(?&n) SUBROUTINE_TARGET_MISSING"],
  ["(a)(?1(,))", "(?1(,)) REFERENCE_NAME_OR_NUMBER_MISSING"],
  ["(a)(?1(x))", "(?1(x)) REFERENCE_SYNTAX_UNRECOGNIZED"],
  ["(a)(?1(2))", "(?1(2)) SUBROUTINE_NUMBER_OUT_OF_RANGE"],

  ["a(*UTF)", "(*UTF) VERB_NOT_AT_START"],
  ["(*FAIL)(*UTF)", "(*UTF) VERB_NOT_AT_START"],
  ["(*UTF16)", "(*UTF16) TOKEN_SYNTAX_UNSUPPORTED"],
  ["(*LIMIT_MATCH)", "(*LIMIT_MATCH) VERB_UNKNOWN"],
  ["(*MARK)", "(*MARK) VERB_VALUE_MISSING"],
  ["(*PRUNE", "(*PRUNE VERB_CLOSING_PARENTHESIS_MISSING"],
  ["(*COMMIT:go)", "(*COMMIT:go) VERB_VALUE_NOT_ALLOWED"],
  ["(*PLA:a)", "(*PLA:a) VERB_UNKNOWN"],
  ["(?C1", "(?C1 CALLOUT_CLOSING_PARENTHESIS_MISSING"],

  ["(?(DEFINE)a|b)", "| ALTERNATOR_TOO_MANY"],
  [raw`(?(0)a)`, "(?(0) PCRE_CONDITIONAL_REFERENCE_ZERO"],
  [raw`(?(R&n)a)`, "(?(R&n) CONDITIONAL_REFERENCE_TARGET_MISSING"],
  ["(?(VERSION=10", "(?(VERSION=10 CONDITIONAL_CONDITION_CLOSING_PARENTHESIS_MISSING"],
  ["(?(?*a)b)", "(? GROUP_INCOMPLETE"],
  ["(a)(*scs:1)a)", "(*scs:1) GROUP_INCOMPLETE"],
  ["(*scs:(<n>)a)", "(*scs:(<n>) PCRE2_SCAN_SUBSTRING_REFERENCE_NAME_UNKNOWN"],
  ["(?<n>a)(?<n>b)", "(?<n> GROUP_NAME_DUPLICATE"],
  ["(?|(?<n>a)|(?<m>b))", "(?<m> PCRE_GROUP_DUPLICATE_INDEX_NAME_MISMATCH"],
  [`(?<${"n".repeat(129)}>a)`, `(?<${"n".repeat(129)}> PCRE_GROUP_NAME_TOO_LONG`],

  ["(?<=/)", "/ TOKEN_DELIMITER_UNESCAPED"],
  ["(?<=a{0,256})", "(?<= PCRE2_LOOKBEHIND_MAX_LENGTH_EXCEEDED"],
  [raw`(?<=(?1(1)))(a)`, "(?<= LOOKBEHIND_VARIABLE_WIDTH"],
  [raw`(?|(a)|(b))(?<=\1)`, raw`\1 PCRE2_BACKREFERENCE_LOOKBEHIND_BRANCH_RESET_NOT_ALLOWED`],
  [
    raw`(?J)(?<n>a)(?<n>b)(?<=\k<n>)`,
    raw`\k<n> PCRE2_BACKREFERENCE_LOOKBEHIND_DUPLICATE_NAME_NOT_ALLOWED`,
  ],
  [raw`(a(?<=\1))`, raw`\1 REFERENCE_LOOKBEHIND_CYCLIC`],
  [raw`(b(?<=(?2)))((?1))`, "(?2) REFERENCE_LOOKBEHIND_CYCLIC"],
  [raw`(?=a\K)`, raw`\K PCRE_META_KEEP_LOOKAROUND_NOT_ALLOWED`],
  [raw`(?=(?1))(a\K)`, "(?1) PCRE_META_KEEP_LOOKAROUND_NOT_ALLOWED"],
])("%s is reported", (pattern, expected) => {
  const [first] = listErrors(parse(pattern).tokens);
  expect(first).toBe(expected);
});

test("the options of the application's engine decide what is allowed", () => {
  const findErrors = (pattern: string, flags: string, pcre2: FeatureFlags) =>
    listErrors(parseRegex(pattern, { flavor: "pcre2", flags, featureFlags: { pcre2 } }).tokens);
  expect(findErrors("(*UTF16)(?C1)a", "", { utfMode: 16, callouts: false })).toEqual([
    "(?C1) TOKEN_SYNTAX_UNSUPPORTED",
  ]);
  expect(findErrors(raw`(?<=\C)`, "u", { utfMode: 32 })).toEqual([]);
  expect(findErrors(raw`(?<=\C)`, "u", { utfMode: 16 })).toContain(
    raw`\C PCRE_META_CODE_UNIT_LOOKBEHIND_NOT_ALLOWED`,
  );
  expect(findErrors("(?<=ab|c)", "", { maxVariableLengthLookbehind: 0 })).toEqual([]);
  expect(findErrors("(?<=a?b)", "", { maxVariableLengthLookbehind: 0 })).toContain(
    "(?<= LOOKBEHIND_VARIABLE_WIDTH",
  );
});

test("options at the start change how the rest is read", () => {
  const { state, patternError } = parse("(*UTF)(*UCP)(*CRLF)(?<é>\u{1f600})");
  expect(patternError).toBe(false);
  expect(state.unicode).toMatchObject({ parsingEnabled: true, matchingEnabled: true });
  expect(state.tables.lineTerminators).toEqual([raw`\r\n`]);
  const [comment] = listTokens("(*CRLF)(?x)# note\r\na", "comment");
  expect(comment?.comment).toBe(" note");
});

test("verbs have a name and a value", () => {
  const verbs = listTokens("(*LIMIT_MATCH=1000)(*:go)(*SKIP:go)(*ACCEPT)?", "verb");
  expect(verbs.map(({ verbName, verbValue }) => [verbName, verbValue])).toEqual([
    ["LIMIT_MATCH", 1000],
    ["MARK", "go"],
    ["SKIP", "go"],
    ["ACCEPT", undefined],
  ]);
});

test.each([
  [raw`(a)(b)\g-1`, 2],
  [raw`(a)(b)\g{-2}`, 1],
  [raw`(a)\g+1(b)`, 2],
  [raw`(a)\g{+1}(b)`, 2],
  [raw`(?J)(?<n>a)(?<n>b)\k<n>`, 2],
])("the reference in %s leads to group %i", (pattern, groupNumber) => {
  const [reference] = listTokens(pattern, "backreference");
  expect(reference?.referencedToken?.groupNumber).toBe(groupNumber);
});

test.each([
  ["(a)(b)(?-1)", "relative", 2],
  ["(a)(b)(?+1)(c)", "relative", 3],
  ["(?1)(a)", "numeric", 1],
  ["(?J)(?<n>a)(?<n>b)(?&n)", "named", 1],
  [raw`(a)\g<-1>`, "relative", 1],
  ["(a)(b)(?-1(1,2))", "relative", 2],
  ["(?R)", "pattern", undefined],
  ["(?00)", "pattern", undefined],
  [raw`\g'0'`, "pattern", undefined],
])("the call in %s is %s and runs group %s", (pattern, kind, groupNumber) => {
  const [call] = listTokens(pattern, "subroutine");
  expect([call?.kind, call?.referencedToken?.groupNumber]).toEqual([kind, groupNumber]);
});

test("lists of groups hold numbers and names", () => {
  const [call] = listTokens("(?<n>a)(?<m>b)(?R(<n>,'m',-1))", "subroutine");
  expect(call?.returnedReferences).toEqual(["n", "m", 2]);
  const scan = listTokens("(?<n>a)(*scs:(1,<n>)a)", "group").find(({ references }) => references);
  expect(scan?.references).toEqual([1, "n"]);
});

test.each([
  ["(?(R)a)", "subroutine", "pattern", "R"],
  ["(?<R>x)(?(R)a)", "backreference", "name", "R"],
  ["(a)(?(R1)b)", "subroutine", "numeric", 1],
  ["(?<n>a)(?(R&n)b)", "subroutine", "name", "n"],
  ["(?<n>a)(?('n')b)", "backreference", "name", "n"],
  ["(a)(b)(?(-1)c)", "backreference", "numeric", 2],
])("the condition of %s is a %s by %s: %s", (pattern, conditionType, referenceType, reference) => {
  const conditional = listTokens(pattern, "group").find(({ kind }) => kind === "conditional");
  expect(conditional).toMatchObject({ conditionType, referenceType, reference, error: undefined });
});

test("an assertion in any form becomes the condition before it", () => {
  for (const pattern of ["(?(?=a)b|c)", "(?(*nlb:a)b|c)"]) {
    const [conditional, assertion] = listTokens(pattern, "group");
    expect(conditional?.condition).toBe(assertion);
  }
});

test("alternatives of a branch reset share their group numbers", () => {
  expect(parse("(?|(a)|(b)(c))(d)").state.status.captureGroupCount).toBe(3);
});
