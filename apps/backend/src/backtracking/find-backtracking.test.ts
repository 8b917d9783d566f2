import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { findBacktracking } from "./find-backtracking.ts";

const find = (pattern: string) =>
  findBacktracking(parseRegex(pattern, { flavor: "pcre2", flags: "" })).findings;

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
