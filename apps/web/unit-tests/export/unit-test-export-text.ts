import type { UnitTest } from "@sievelab/schemas";
import { type ExportFormat, joinExportRows, toCsvRow, toJsonRow } from "../../exports/index.ts";
import type {
  UnitTestFilter,
  UnitTestResult,
  UnitTestsState,
} from "../../store/unit-tests/index.ts";
import { comparesText } from "../assertions.ts";

/** One test with its result. The fields stand in the order in which every format has them. */
interface UnitTestExportRecord {
  testNumber: number;
  name: string;
  status: "passed" | "failed";
  testString: string;
  target: UnitTest["target"];
  assertion: UnitTest["criteria"];
  expected: string | boolean | null;
  actual: string | null;
  error: string | null;
  steps: number | null;
  timeMs: number | null;
}

const columns: readonly (keyof UnitTestExportRecord)[] = [
  "testNumber",
  "name",
  "status",
  "testString",
  "target",
  "assertion",
  "expected",
  "actual",
  "error",
  "steps",
  "timeMs",
];

function createRecord(
  test: UnitTest,
  testNumber: number,
  { error, comparison, steps, time }: UnitTestResult,
): UnitTestExportRecord {
  const { description, testString, target, criteria, compareString } = test;
  const textOrNull = comparesText(test) ? compareString : null;
  return {
    testNumber,
    // Never translated: other programs read it.
    name: description || `Test ${testNumber}`,
    status: error === null ? "passed" : "failed",
    testString,
    target,
    assertion: criteria,
    expected: target === "regex" ? criteria === "DOES_MATCH" : textOrNull,
    actual: comparison?.actual ?? null,
    error,
    steps,
    timeMs: time,
  };
}

const writeRecord: Record<ExportFormat, (record: UnitTestExportRecord) => string> = {
  JSON: toJsonRow,
  JSON_LINES: (record) => JSON.stringify(record),
  CSV: (record) => toCsvRow(columns.map((name) => record[name])),
  TEXT: (record) => columns.map((name) => `${name}: ${JSON.stringify(record[name])}\n`).join(""),
};

/** The results that a filter lets through, in the order of the tests. */
function* listResults(
  { tests, testResults }: Pick<UnitTestsState, "tests" | "testResults">,
  filter: UnitTestFilter,
): Generator<[test: UnitTest, testNumber: number, result: UnitTestResult]> {
  for (const [index, test] of tests.entries()) {
    const result = testResults[test.key];
    if (!result) continue;
    const status = result.error === null ? "pass" : "fail";
    if (filter === "all" || filter === status) yield [test, index + 1, result];
  }
}

/**
 * Gives the function that writes the results as text, in pieces that are made when they are asked for;
 * null when there are none.
 */
export function exportUnitTestResults(
  state: Pick<UnitTestsState, "tests" | "testResults">,
  { format, filter }: { format: ExportFormat; filter: UnitTestFilter },
): (() => Generator<string>) | null {
  if (listResults(state, filter).next().done) return null;
  function* writeRows() {
    if (format === "CSV") yield toCsvRow(columns);
    for (const result of listResults(state, filter)) {
      yield writeRecord[format](createRecord(...result));
    }
  }
  return () => joinExportRows(format, writeRows());
}
