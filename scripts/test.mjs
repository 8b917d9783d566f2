// @ts-check
// `npm test`: set-up, then types and lint beside the unit, browser and application tests. With `--changed`
// it leaves out the test files that would only run again what they have passed with, as far as the names in
// the sources tell.
import { readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import {
  findPassedTests,
  forgetPassedTests,
  rememberPassedTests,
} from "./passed-tests/passed-tests.mjs";
import { elapsed, root, runStep } from "./run-step.mjs";
import { setUp } from "./set-up.mjs";

const start = performance.now();
if (!(await setUp({ forTests: true }))) process.exit(1);

const report = join(root, ".cache/test-report.json");
rmSync(report, { force: true });
if (!process.argv.includes("--changed")) forgetPassedTests();
const passedTests = findPassedTests();

const testing = runStep(
  "Tests",
  "npx",
  [
    "vitest",
    "run",
    "--passWithNoTests",
    "--reporter=default",
    "--reporter=json",
    `--outputFile.json=${report}`,
  ],
  { loud: true, env: { SIEVELAB_PASSED_TESTS: passedTests.join(":") } },
);
const [types, lint, tests] = await Promise.all([
  runStep("Types", "node", ["scripts/check-types.mjs"], { reportAfter: testing }),
  runStep("Lint and format", "npx", ["biome", "check", "."], { reportAfter: testing }),
  testing,
]);

const { numPassedTests, numFailedTests, numFailedTestSuites, testResults } = readReport();
rememberPassedTests(testResults.filter((file) => file.status === "passed").map(({ name }) => name));
const failures = [types, lint].filter((ok) => !ok).length;
// A file that fails to load counts no test, yet it must not pass.
const failed = numFailedTests || numFailedTestSuites || (tests ? 0 : 1);
console.log(`All of it took ${elapsed(start)}.`);
if (passedTests.length > 0) {
  console.log(
    `${passedTests.length} test files had passed already, with all that they would run now.`,
  );
}
console.log(`${numPassedTests + 2 - failures} passed, ${failed + failures} failed`);
process.exit(failed + failures === 0 ? 0 : 1);

/**
 * @returns {{
 *   numPassedTests: number, numFailedTests: number, numFailedTestSuites: number,
 *   testResults: { name: string, status: string }[],
 * }}
 */
function readReport() {
  try {
    return JSON.parse(readFileSync(report, "utf8"));
  } catch {
    return { numPassedTests: 0, numFailedTests: 0, numFailedTestSuites: 1, testResults: [] };
  }
}
