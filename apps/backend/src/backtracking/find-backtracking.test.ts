/*
 * Tries findBacktracking on pairs of patterns: a risky one that must be found, and a similar one
 * in which nothing may be found. The first pairs are the examples in redosFindingGuides, so those
 * texts are held to what the search really does. Later tables cover severities by flavor and the
 * parts of the syntax that the search has to understand.
 */
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { redosFindingGuides } from "../../../web/analysis/backtracking/redos-texts.ts";
import { findBacktracking } from "./find-backtracking.ts";

const find = (pattern: string, flavor: RegexFlavor = "pcre2") =>
  findBacktracking(parseRegex(pattern, { flavor, flags: "" })).findings;

/**
 * Each example is spread into a risky and a safer pattern, which fill the places in the test
 * titles.
 */
const guides = Object.entries(redosFindingGuides).map(([kind, { example }]) => {
  return [kind, ...example] as const;
});

test.each(guides)("%s: finds it in %s, and nothing in %s", (kind, risky, safer) => {
  const findings = find(risky);
  // The whole list is compared, so a second finding of another kind fails the test, too.
  expect(findings.map((finding) => finding.kind)).toEqual([kind]);
  expect(findings[0]?.highlights).not.toEqual([]);
  expect(find(safer)).toEqual([]);
});

/** All texts of up to six of these letters. */
const texts = Array.from({ length: 6 }).reduce<string[]>(
  (shorter) => ["", ...shorter.flatMap((text) => ["a", "b", "X"].map((letter) => text + letter))],
  [""],
);

// The others pin a search to where it can begin, which only the writer of a pattern knows.
test.each(guides.filter(([kind]) => !/^(composite|backreference)/.test(kind)))(
  "%s: in place of %s, %s finds the same",
  (_, risky, safer) => {
    // The advised pattern has to give equal matches on all 1093 texts, from the empty one to six
    // letters. The flag "g" is needed, as matchAll throws without it.
    const [former, advised] = [risky, safer].map((regex) => (text: string) => [
      ...text.matchAll(new RegExp(regex, "g")),
    ]);
    for (const text of texts) expect(advised!(text)).toEqual(former!(text));
  },
);

// Here undefined means that nothing is found. In Java, "(a|aa)+b" passes, but the same loop
// followed by a backreference is high.
test.each([
  ["pcre2", "(a|aa)+b", "high"],
  ["java", "(a|aa)+b", undefined],
  ["java", "(a|aa)+(b)\\2", "high"],
  ["java", "^(?:[a-z]+=\\w*&?)+$", "medium"],
  ["java", "^(?:[a-z]+=\\w*&)+$", undefined],
  ["python", ".*b", "low"],
  ["pcre2", ".*b", undefined],
] as const)("%s: the severity of %s is %s", (flavor, pattern, severity) => {
  expect(find(pattern, flavor)[0]?.severity).toBe(severity);
});

// The two patterns of a row differ only slightly, so a search that overlooks the named feature
// would judge one of them wrongly.
test.each([
  ["flags inside the pattern", "(?i)(a|A)+b", "(a|A)+b"],
  ["spaces that count for nothing", "(?x)(a +)+b", "(a +)+b"],
  ["class operators", "(?:\\w|[\\d_])+!", "(?:[^\\W\\d_]|[\\d_])+!"],
  ["calls of the pattern by itself", "\\((?:[^()]+|(?R))*\\)", "\\((?:[^()]++|(?R))*\\)"],
  ["conditions", "^(x)?(?(1)(a+)+b|c)", "^(x)?(?(1)(?>a+)+b|c)"],
  ["rounds that may be empty", "(a?){50}b", "(a){50}b"],
  ["rounds that may begin anywhere", "^(?:a?b?)+c", "^(?:a?b)+c"],
  ["what stands in a lookahead", "(?=(a+)+b)", "(?=a+b)"],
  // Only some texts get past the assertions of these.
  ["letters that no group holds", "^(\\w+) (?:(?!\\1)\\w+ ?)+$", "^(\\w+) (?:(?!\\1)\\w+ )+$"],
  ["words and what is between them", "^(?:[\\w.]+\\b)+;", "^(?:\\w+\\b)+;"],
  ["letters of several kinds", "^(?=.*\\d)(?=.*[A-Z])(\\w+)+$", "^(?=.*\\d)(?=.*[A-Z])\\w+$"],
  ["certain words", "^(?:(?=[A-Z][a-z])\\w+)+$", "^(?:[A-Z][a-z]+)+$"],
  ["what must not follow", "^(?:\\d+\\.?)+(?![\\d.])", "^\\d+(?:\\.\\d+)*(?![\\d.])"],
  ["texts behind others", "(?<=no )(?:\\d+,?)+$", "(?<=no )(?:\\d+,)+$"],
])("%s count", (_, risky, safer) => {
  expect(find(risky)[0]?.complexity).toBe("exponential");
  expect(find(safer)).toEqual([]);
});
