/*
 * Checks the exported text of unit test results in four formats, from one small set of tests and
 * results. The tests are matched with their results by key, and `write` joins the pieces of an
 * export into one string to compare. Tests A and C pass while B and D fail, so either filter
 * leaves a gap in the numbering.
 */
import type { UnitTest } from "@sievelab/schemas";
import { expect, test } from "vitest";
import type { ExportFormat } from "../../exports/index.ts";
import type { UnitTestFilter, UnitTestResult } from "../../store/unit-tests/index.ts";
import { exportUnitTestResults } from "./unit-test-export-text.ts";

/**
 * "x" is set even where nothing is compared: A must still export false as expected, and C null.
 */
const common = { description: null, testString: "a", compareString: "x" };
const passed: UnitTestResult = { error: null, comparison: null, steps: 7, time: 0.5 };

/**
 * B carries what needs escaping: quotes and a comma in its name, and a CRLF that must come through
 * unchanged.
 */
const tests: UnitTest[] = [
  { ...common, key: "A", target: "regex", criteria: "DOES_NOT_MATCH" },
  {
    ...common,
    key: "B",
    description: 'a "b", c',
    testString: "a\r\nb",
    target: 2,
    criteria: "EQUALS",
  },
  { ...common, key: "C", target: 1, criteria: "IS_NULL" },
  { ...common, key: "D", target: "full-match", criteria: "CONTAINS" },
];

/**
 * D failed without a comparison, steps or time, which shows how nulls are written.
 */
const testResults: Record<string, UnitTestResult> = {
  A: passed,
  B: { error: "No, it is not.", comparison: { expected: "x", actual: "y" }, steps: 1, time: 0.25 },
  C: passed,
  D: { error: "TIMEOUT_ERROR", comparison: null, steps: null, time: null },
};

function write(format: ExportFormat, filter: UnitTestFilter): string | null {
  const writeText = exportUnitTestResults({ tests, testResults }, { format, filter });
  // Null is passed on as it is, so a test can tell "nothing to export" from an empty text.
  return writeText && [...writeText()].join("");
}

test("JSON is a list of records, laid out over lines", () => {
  expect(write("JSON", "pass")).toBe(`[
  {
    "testNumber": 1,
    "name": "Test 1",
    "status": "passed",
    "testString": "a",
    "target": "regex",
    "assertion": "DOES_NOT_MATCH",
    "expected": false,
    "actual": null,
    "error": null,
    "steps": 7,
    "timeMs": 0.5
  },
  {
    "testNumber": 3,
    "name": "Test 3",
    "status": "passed",
    "testString": "a",
    "target": 1,
    "assertion": "IS_NULL",
    "expected": null,
    "actual": null,
    "error": null,
    "steps": 7,
    "timeMs": 0.5
  }
]`);
  // An export of null becomes "" here, which `JSON.parse` rejects, so the test fails.
  const all = JSON.parse(write("JSON", "all") ?? "");
  expect(all.map(({ expected }: { expected: unknown }) => expected)).toEqual([
    false,
    "x",
    null,
    "x",
  ]);
});

test("the other formats hold the same fields in the same order", () => {
  expect(write("JSON_LINES", "fail")).toBe(
    `{"testNumber":2,"name":"a \\"b\\", c","status":"failed","testString":"a\\r\\nb","target":2,"assertion":"EQUALS","expected":"x","actual":"y","error":"No, it is not.","steps":1,"timeMs":0.25}
{"testNumber":4,"name":"Test 4","status":"failed","testString":"a","target":"full-match","assertion":"CONTAINS","expected":"x","actual":null,"error":"TIMEOUT_ERROR","steps":null,"timeMs":null}`,
  );
  // In CSV a null is an empty field, hence the two commas that end the last record.
  expect(write("CSV", "fail")).toBe(
    `testNumber,name,status,testString,target,assertion,expected,actual,error,steps,timeMs
2,"a ""b"", c",failed,"a\r\nb",2,EQUALS,x,y,"No, it is not.",1,0.25
4,Test 4,failed,a,full-match,CONTAINS,x,,TIMEOUT_ERROR,,`,
  );
  // A blank line parts the records, so two passed tests give two pieces.
  const text = write("TEXT", "pass") ?? "";
  expect(text.split("\n\n")).toHaveLength(2);
  expect(text).toMatch(/^testNumber: 1\nname: "Test 1"\n.+\nexpected: false\nactual: null\n/s);
  expect(text).toMatch(/\nsteps: 7\ntimeMs: 0.5\n$/);
});

test("a filter that lets nothing through leaves nothing to export", () => {
  // Only A is left, and it passed.
  const state = { tests: tests.slice(0, 1), testResults };
  expect(exportUnitTestResults(state, { format: "CSV", filter: "fail" })).toBeNull();
});
