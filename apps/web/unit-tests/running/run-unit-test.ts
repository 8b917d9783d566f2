import type { UnitTest } from "@sievelab/schemas";
import type { WorkerRunOptions, WorkerRunOutcome } from "@sievelab/worker-client";
import type { MatchRunner } from "../../engines/index.ts";
import type { RegexParseSummary } from "../../store/index.ts";
import type { UnitTestResult } from "../../store/unit-tests/index.ts";
import { evaluateUnitTest } from "./evaluate-unit-test.ts";

/** A pattern to hold tests against, with the names of its groups. */
type TestedRegex = Pick<
  RegexParseSummary,
  "regex" | "flags" | "delimiter" | "flavor" | "subpatternByNumber"
>;

/** Runs the pattern over the text of one test, and judges the first match. */
export async function runUnitTest(
  test: UnitTest,
  { regex, flags, delimiter, flavor, subpatternByNumber }: TestedRegex,
  runner: Pick<MatchRunner, "runMatch">,
  options: Pick<WorkerRunOptions<unknown>, "signal" | "timeoutMs">,
): Promise<WorkerRunOutcome<UnitTestResult>> {
  const outcome = await runner.runMatch(
    { regex, flags: flags.replaceAll("g", ""), delimiter, testString: test.testString },
    { ...options, workerOptions: { flavor, isDebugging: false, calculateSteps: true } },
  );
  if (outcome.status !== "success") return outcome;
  const { result, steps, time: measured } = outcome.data;
  // The clock counts microseconds at best; what goes beyond is left over from a subtraction.
  const time = Math.round(measured * 1000) / 1000;
  const verdict = evaluateUnitTest(test, result.getMatchResult(), subpatternByNumber);
  return { status: "success", data: { ...verdict, steps, time } };
}
