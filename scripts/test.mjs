// @ts-check
// `npm test`: set-up, then types and lint beside the unit, browser and application tests.
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { elapsed, root, runStep } from "./run-step.mjs";
import { setUp } from "./set-up.mjs";

const start = performance.now();
if (!(await setUp({ forTests: true }))) process.exit(1);

const report = join(root, ".cache/test-report.json");
mkdirSync(join(root, ".cache"), { recursive: true });
rmSync(report, { force: true });

const testing = runStep(
  "Tests",
  "npx",
  ["vitest", "run", "--reporter=default", "--reporter=json", `--outputFile.json=${report}`],
  { loud: true },
);
const [types, lint, tests] = await Promise.all([
  runStep("Types", "node", ["scripts/check-types.mjs"], { reportAfter: testing }),
  runStep("Lint and format", "npx", ["biome", "check", "."], { reportAfter: testing }),
  testing,
]);

const { numPassedTests, numFailedTests, numFailedTestSuites } = readReport();
const failures = [types, lint].filter((ok) => !ok).length;
// A file that fails to load counts no test, yet it must not pass.
const failed = numFailedTests || numFailedTestSuites || (tests ? 0 : 1);
console.log(`All of it took ${elapsed(start)}.`);
console.log(`${numPassedTests + 2 - failures} passed, ${failed + failures} failed`);
process.exit(failed + failures === 0 ? 0 : 1);

/** @returns {{ numPassedTests: number, numFailedTests: number, numFailedTestSuites: number }} */
function readReport() {
  try {
    return JSON.parse(readFileSync(report, "utf8"));
  } catch {
    return { numPassedTests: 0, numFailedTests: 0, numFailedTestSuites: 1 };
  }
}
