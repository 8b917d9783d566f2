import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { findBacktracking } from "./find-backtracking.ts";

const find = (pattern: string, flavor: RegexFlavor = "pcre2") =>
  findBacktracking(parseRegex(pattern, { flavor, flags: "" })).findings;

test.each([
  ["repetition-ambiguity", "(?:a+)+X", "a+X"],
  ["ambiguous-repeated-alternation", "(?:a|aa)+X", "a+X"],
  ["adjacent-repetition-overlap", "a*a*X", "a*X"],
  ["bounded-suffix-retry", "a{0,1000}a{1000}X", "a{1000,2000}X"],
  ["end-search-retry", "a+(?=b)", "^a+(?=b)"],
  ["nested-search-retry", ".*a.*bX", "[^a]*a[^b]*bX"],
  ["composite-search-retry", "(?:\\w+\\s+)+X", "^(?:\\w+\\s+)+X"],
  ["backreference-replay-ambiguity", "^(\\w+)=.*\\1X$", "^(\\w+)=[^;]*;\\1X$"],
])("%s: finds it in %s, and nothing in %s", (kind, risky, safer) => {
  const findings = find(risky);
  expect(findings.map((finding) => finding.kind)).toEqual([kind]);
  expect(findings[0]?.highlights).not.toEqual([]);
  expect(find(safer)).toEqual([]);
});

test.each([
  ["pcre2", "(a|aa)+b", "high"],
  ["java", "(a|aa)+b", undefined],
  ["java", "(a|aa)+(b)\\2", "high"],
  ["python", ".*b", "low"],
  ["pcre2", ".*b", undefined],
] as const)("%s: the severity of %s is %s", (flavor, pattern, severity) => {
  expect(find(pattern, flavor)[0]?.severity).toBe(severity);
});

test.each([
  ["flags inside the pattern", "(?i)(a|A)+b", "(a|A)+b"],
  ["spaces that count for nothing", "(?x)(a +)+b", "(a +)+b"],
  ["class operators", "(?:\\w|[\\d_])+!", "(?:[^\\W\\d_]|[\\d_])+!"],
  ["calls of the pattern by itself", "\\((?:[^()]+|(?R))*\\)", "\\((?:[^()]++|(?R))*\\)"],
  ["conditions", "^(x)?(?(1)(a+)+b|c)", "^(x)?(?(1)(?>a+)+b|c)"],
  ["rounds that may be empty", "(a?){50}b", "(a){50}b"],
  ["what stands in a lookahead", "(?=(a+)+b)", "(?=a+b)"],
])("%s count", (_, risky, safer) => {
  expect(find(risky)[0]?.complexity).toBe("exponential");
  expect(find(safer)).toEqual([]);
});
