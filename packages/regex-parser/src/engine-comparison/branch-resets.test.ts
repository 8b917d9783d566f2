/*
 * Compares the parser's table of group names with the one PCRE2 reports, for patterns whose
 * alternatives reuse the same group numbers. The subject is empty, since only the names count.
 */
import { expect, test } from "vitest";
import { openEngine } from "../../../../engines/open-engine.ts";
import { match } from "../../../../engines/shared/test-runs.ts";
import { parseRegex } from "../parse.ts";

const engine = await openEngine("pcre2");

test.each([
  "(?|(a)|(?<n>b))(?<last>c)",
  "(?|(?<n>a)|(b))(?<last>c)",
  "(?|(a)(b)|(?<n>c))(?<last>d)",
  "(?|(?<n>a)(b)|(c)(?<m>d))(?<last>e)",
  "(x)(?|(a)|(?|(b)(?<n>c)|(d)))(?<last>e)",
  "(?|(?<n>a)(?<m>b)|(c)(d)(e)|f)(?<last>g)",
  "(?|((a)|(?<n>b))|((?<m>c)))(?<last>d)",
])("PCRE2 gives the groups of %s the same numbers and names", (pattern) => {
  const { tables, status } = parseRegex(pattern, { flavor: "pcre2", flags: "" }).state;
  // Index 0 is the whole match, hence the extra entry. The first pattern gives null, n, last: both
  // alternatives share number 1.
  const names = Array.from({ length: status.captureGroupCount + 1 }, (_, groupNumber) => {
    const name = tables.subpatternByNumber[groupNumber];
    return typeof name === "string" ? name : null;
  });
  expect(names).toEqual(match(engine, [pattern, "", ""]).packedMatchResult.groupNames);
});
