/*
 * Checks the status, reason, warnings and filtering that analyzePattern adds to the findings.
 */
import { expect, test } from "vitest";
import { analyzePattern } from "./analyze-pattern.ts";

const analyze = (pattern: string, flavor: "pcre2" | "golang" | "dotnet" = "pcre2", flags = "") =>
  analyzePattern({
    pattern,
    parserOptions: { flavor, flags, delimiter: "/" },
    redosOptions: { minimumSeverity: "medium" },
  });

// The analyses run while the table is built, so each title shows a whole result.
test.each([
  [analyze("(a+)+b", "golang"), "skipped", "non-backtracking-engine"],
  [analyze("(a+)+b", "dotnet", "N"), "skipped", "non-backtracking-engine"],
  [analyze("(a+", "pcre2"), "skipped", "pattern-error"],
  [analyze("(a+)+b", "dotnet"), "analyzed", null],
  [analyze("a+(*PRUNE)b"), "incomplete", null],
])("%j", (result, status, reason) => {
  expect(result).toMatchObject({ status, reason });
});

// The search for "\s+$" counts as low, which is below the "medium" asked for here. In the second
// pattern, 1 to 6 spans "(a+)+", with the end exclusive.
test("findings below the least severity are left out, but make no pattern safe", () => {
  expect(analyze("\\s+$")).toMatchObject({
    findings: [],
    warnings: [{ reason: "minimum-severity" }],
  });
  expect(analyze("x(a+)+b").findings).toEqual([
    {
      kind: "repetition-ambiguity",
      complexity: "exponential",
      severity: "high",
      confidence: "high",
      highlights: [{ start: 1, end: 6 }],
    },
  ]);
});
