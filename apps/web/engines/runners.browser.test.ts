import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

type Runners = typeof import("./runners.ts");

let page: Awaited<ReturnType<typeof openModulePage>>;
let runners: Awaited<ReturnType<typeof loadRunners>>;

function loadRunners() {
  return page.evaluateHandle(
    (url): Promise<Runners> => import(url),
    "/apps/web/engines/runners.ts",
  );
}

beforeAll(async () => {
  page = await openModulePage();
  runners = await loadRunners();
});

test.each([
  [
    "a*",
    "g",
    "bab",
    [
      [0, 0],
      [1, 2],
      [2, 2],
      [3, 3],
    ],
  ],
  [
    "a*",
    "gu",
    "😀",
    [
      [0, 0],
      [2, 2],
    ],
  ],
  [
    "a*",
    "g",
    "😀",
    [
      [0, 0],
      [1, 1],
      [2, 2],
    ],
  ],
])("a worker runs /%s/%s over %s", async (regex, flags, testString, expected) => {
  const ranges = await page.evaluate(
    async ([{ createMatchRunner }, payload]) => {
      const runner = createMatchRunner();
      const result = await runner.runMatch(payload, {
        signal: new AbortController().signal,
        workerOptions: { flavor: "javascript", isDebugging: false, calculateSteps: false },
      });
      runner.dispose();
      if (result.status !== "success") return result;
      return result.data.matchResult.map(([whole]) => [whole!.start, whole!.end]);
    },
    [runners, { regex, flags, testString, delimiter: "/" }] as const,
  );
  expect(ranges).toEqual(expected);
});

test("a run that backtracks for ever is ended, and the next one works", async () => {
  const results = await page.evaluate(async ({ createMatchRunner }) => {
    const runner = createMatchRunner();
    const run = (testString: string, timeoutMs: number) =>
      runner.runMatch(
        { regex: "(a+)+$", flags: "", testString, delimiter: "/" },
        {
          signal: new AbortController().signal,
          timeoutMs,
          workerOptions: { flavor: "javascript", isDebugging: false, calculateSteps: false },
        },
      );
    const endless = await run(`${"a".repeat(30)}b`, 300);
    const next = await run("baa", 10_000);
    runner.dispose();
    return [endless, next.status === "success" && next.data.matchResult[0]![0]!.content];
  }, runners);
  expect(results).toEqual([
    { status: "error", errorType: "timeout", error: "TIMEOUT_ERROR" },
    "aa",
  ]);
});

test("of three quick runs the second gives way and never reaches the worker", async () => {
  const { statuses, requestIds } = await page.evaluate(async ({ createMatchRunner }) => {
    const requestIds: number[] = [];
    const HostWorker = window.Worker;
    window.Worker = class extends HostWorker {
      override postMessage(message: { requestId: number }): void {
        requestIds.push(message.requestId);
        super.postMessage(message);
      }
    };
    const runner = createMatchRunner();
    const results = await Promise.all(
      ["a", "b", "c"].map((regex) =>
        runner.runMatch(
          { regex, flags: "g", testString: "abc", delimiter: "/" },
          {
            signal: new AbortController().signal,
            workerOptions: { flavor: "javascript", isDebugging: false, calculateSteps: false },
          },
        ),
      ),
    );
    runner.dispose();
    window.Worker = HostWorker;
    return { statuses: results.map(({ status }) => status), requestIds };
  }, runners);
  expect(statuses).toEqual(["success", "aborted", "success"]);
  expect(requestIds).toEqual([1, 3]);
});

test("workers substitute, extract, splice and report what the engine rejects", async () => {
  const results = await page.evaluate(async ({ createSubstRunner }) => {
    const runner = createSubstRunner();
    const run = (flavor: "javascript" | "pcre", substString: string, extractionMode?: boolean) =>
      runner.runSubst(
        {
          regex: "b(.)",
          flags: "g",
          testString: "abc bd",
          delimiter: "/",
          substString,
          precomputedReplacements: [{ start: 1, end: 3, replacement: "-" }],
        },
        {
          signal: new AbortController().signal,
          workerOptions: { flavor, extractionMode },
        },
      );
    const results = [
      await run("javascript", "<$1>"),
      await run("javascript", "<$1>", true),
      await run("javascript", "\\x"),
      await run("pcre", ""),
      await run("pcre", "", true),
    ];
    runner.dispose();
    return results;
  }, runners);
  expect(results).toMatchObject([
    { status: "success", data: { result: "a<c> <d>", replacements: 2 } },
    { status: "success", data: { result: "<c><d>", replacements: 2 } },
    { status: "error", errorType: "engine", error: expect.stringContaining("\\x") },
    { status: "success", data: { result: "a- bd", replacements: 1 } },
    { status: "success", data: { result: "-", replacements: 1 } },
  ]);
});
