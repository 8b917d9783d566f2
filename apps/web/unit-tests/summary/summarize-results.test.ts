/*
 * Checks the counting of results and the label made from it, with three tests of which each row
 * gives results to some.
 */
import { expect, test } from "vitest";
import type { UnitTestResult } from "../../store/unit-tests/index.ts";
import { getUnitTestSummaryStatus, summarizeResults } from "./summarize-results.ts";

/**
 * Two of these add up to 4 steps and a time of 1, while the failed result below has null figures
 * and must leave the sums alone.
 */
const passed: UnitTestResult = { error: null, comparison: null, steps: 2, time: 0.5 };
const failed: UnitTestResult = { error: "No", comparison: null, steps: null, time: null };

/**
 * B alone has a description, with spaces around it to be trimmed. C has none and is named after
 * its place: index 2 gives "Test 3".
 */
const tests = ["A", "B", "C"].map((key) => ({
  key,
  description: key === "B" ? " second " : null,
  testString: "",
  compareString: "",
  target: "regex" as const,
  criteria: "DOES_MATCH" as const,
}));

// A part of the results without a run is "completed" and idle, even with a failure among them;
// passes are counted once all three are there.
test.each<[Record<string, UnitTestResult>, running: boolean, label: string, status: string]>([
  [{}, false, "Ready to run", "idle"],
  [{}, true, "0 / 3 completed", "running"],
  [{ A: passed, B: failed }, false, "2 / 3 completed", "idle"],
  [{ A: passed, B: passed, C: passed }, false, "3 / 3 passed", "success"],
  [{ A: passed, B: failed, C: passed }, false, "2 / 3 passed", "error"],
])("%j, running: %s", (results, running, label, status) => {
  const summary = summarizeResults(tests, results);
  expect(getUnitTestSummaryStatus(tests.length, summary, running)).toEqual({ label, status });
});

test("failures have the name of their test, and what has no figures adds none", () => {
  expect(summarizeResults(tests, { B: failed, C: failed })).toEqual({
    completed: 2,
    failures: [
      { key: "B", name: "second", error: "No" },
      { key: "C", name: "Test 3", error: "No" },
    ],
    steps: null,
    time: null,
  });
  expect(summarizeResults(tests, { A: passed, B: failed, C: passed })).toMatchObject({
    steps: 4,
    time: 1,
  });
});
