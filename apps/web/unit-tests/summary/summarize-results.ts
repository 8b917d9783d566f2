/*
 * Adds up the results of a list of tests, then turns the sums into a label and a status. The first
 * step knows nothing of a run in progress, so the second is told of it and of the total.
 */
import type { UnitTest } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import type { RunStatus } from "../../frame/index.ts";
import type { UnitTestsState } from "../../store/unit-tests/index.ts";
import { getTestName } from "../test-name.ts";

export interface FailedTest {
  key: string;
  name: string;
  error: string;
}

export interface ResultSummary {
  completed: number;
  failures: FailedTest[];
  /** Of all tests together; null when none of them has any. */
  steps: number | null;
  /** In milliseconds. */
  time: number | null;
}

export function summarizeResults(
  tests: readonly UnitTest[],
  testResults: UnitTestsState["testResults"],
): ResultSummary {
  const summary: ResultSummary = { completed: 0, failures: [], steps: null, time: null };
  // Goes by the tests and not by the results, so a result whose test is gone is not counted, and
  // failures keep the order of the list.
  for (const [position, test] of tests.entries()) {
    const result = testResults[test.key];
    if (!result) continue;
    const { error, steps, time } = result;
    summary.completed++;
    if (error !== null) {
      summary.failures.push({ key: test.key, name: getTestName(test, position), error });
    }
    // The sum stays null until a first figure comes, which keeps "none" apart from 0. Steps of 2,
    // null and 2 give 4.
    if (steps !== null) summary.steps = (summary.steps ?? 0) + steps;
    if (time !== null) summary.time = (summary.time ?? 0) + time;
  }
  return summary;
}

/** How the tests stand, as the head of their summary says it. */
export function getUnitTestSummaryStatus(
  total: number,
  { completed, failures: { length: failed } }: ResultSummary,
  running: boolean,
): { label: string; status: RunStatus } {
  // With 2 of 3 results and no run this gives "2 / 3 completed" and idle.
  if (running || (completed > 0 && completed < total)) {
    return {
      label: t("{1} / {2} completed", completed, total),
      status: running ? "running" : "idle",
    };
  }
  // An empty list ends here too, when nothing runs.
  if (completed === 0) return { label: t("Ready to run"), status: "idle" };
  // All tests have a result by now. Three completed with one failure give "2 / 3 passed" and an
  // error.
  return {
    label: t("{1} / {2} passed", completed - failed, total),
    status: failed > 0 ? "error" : "success",
  };
}
