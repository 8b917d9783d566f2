/*
 * Tests the runners with real workers in a browser page. The setup opens the page once and builds
 * a match runner and a substitution runner there; the tests reach them through a handle and check
 * the outcomes in Node. Callbacks given to `evaluate` run in the page, so they see only their
 * arguments and nothing of this module's scope. Page and runners are shared, so a worker that one
 * test leaves behind is still there for the next.
 */
import type {
  MatchPayload,
  MatchWorkerOptions,
  SubstPayload,
  SubstWorkerResult,
} from "@sievelab/engines";
import type { RegexFlavor } from "@sievelab/regex-parser";
import type { WorkerRunOutcome } from "@sievelab/worker-client";
import type { JSHandle } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";
import type { MatchRunData } from "./runners.ts";

/** One runner of each kind, living in the page. */
interface Engines {
  match(
    flavor: RegexFlavor,
    payload: Omit<MatchPayload, "delimiter">,
    options?: Partial<MatchWorkerOptions> & { timeoutMs?: number },
  ): Promise<WorkerRunOutcome<MatchRunData>>;
  substitute(
    flavor: RegexFlavor,
    payload: Omit<SubstPayload, "delimiter">,
    extractionMode?: boolean,
  ): Promise<WorkerRunOutcome<SubstWorkerResult>>;
}

let page: Awaited<ReturnType<typeof openModulePage>>;
let engines: JSHandle<Engines>;

beforeAll(async () => {
  page = await openModulePage();
  // A handle leaves the object in the page. Its functions could not be sent to Node as a plain
  // result.
  engines = await page.evaluateHandle(async (url): Promise<Engines> => {
    const { createMatchRunner, createSubstRunner }: typeof import("./runners.ts") = await import(
      url
    );
    const matchRunner = createMatchRunner();
    const substRunner = createSubstRunner();
    // Nothing aborts this signal, so an "aborted" outcome comes from the runners themselves.
    const { signal } = new AbortController();
    return {
      // `timeoutMs` is taken out first, so that the rest can go to the worker as its options and
      // override the defaults below.
      match: (flavor, payload, { timeoutMs = 10_000, ...options } = {}) =>
        matchRunner.runMatch(
          { ...payload, delimiter: '"' },
          {
            signal,
            timeoutMs,
            workerOptions: { flavor, isDebugging: false, calculateSteps: false, ...options },
          },
        ),
      substitute: (flavor, payload, extractionMode) =>
        substRunner.runSubst(
          { ...payload, delimiter: '"' },
          { signal, timeoutMs: 60_000, workerOptions: { flavor, extractionMode } },
        ),
    };
  }, "/apps/web/engines/runners.ts");
});

test("PCRE2 counts its steps, or hands back a trace of them", async () => {
  const results = await page.evaluate(async (engines) => {
    const payload = { regex: "(a+)+b", flags: "", testString: "a".repeat(8) };
    // The text has no `b`, so the engine tries many ways to split the eight letters before it
    // fails. That takes more than 50 events, and the trace ends at its limit.
    const trace = { isDebugging: true, debugEventLimit: 50 };
    return [
      await engines.match("pcre2", payload, { calculateSteps: true }),
      await engines.match("pcre2", payload, trace),
    ];
  }, engines);
  expect(results).toMatchObject([
    { status: "success", data: { steps: expect.any(Number), debugTrace: null } },
    { status: "success", data: { steps: null, debugTrace: { limitReached: "events" } } },
  ]);
});

// The `b` at the end keeps `$` from matching, and thirty letters can be split into runs in 2^29
// ways, far too many for 300 ms. The second text matches at once, which shows that the runner
// recovers from the timeout.
test("a run that backtracks for ever is ended, and the next one works", async () => {
  const results = await page.evaluate(async (engines) => {
    const pattern = { regex: "(a+)+$", flags: "" };
    return [
      await engines.match(
        "javascript",
        { ...pattern, testString: `${"a".repeat(30)}b` },
        { timeoutMs: 300 },
      ),
      await engines.match("javascript", { ...pattern, testString: "baa" }),
    ];
  }, engines);
  expect(results).toMatchObject([
    { status: "timeout" },
    { status: "success", data: { result: { packedMatchResult: { groupNums: { 0: 0, 1: 1 } } } } },
  ]);
});

test("of three quick runs the second gives way and never reaches the worker", async () => {
  const { statuses, requestIds } = await page.evaluate(async (engines) => {
    const requestIds: number[] = [];
    const { postMessage } = Worker.prototype;
    // A `function` and not an arrow, since the real `postMessage` must be called on the worker
    // that it was meant for.
    Worker.prototype.postMessage = function (message: { requestId: number }) {
      requestIds.push(message.requestId);
      postMessage.call(this, message);
    };
    // Another flavour first, so that the ids start anew.
    await engines.match("pcre2", { regex: "a", flags: "", testString: "" });
    // Drops the id of the `pcre2` run, so that only the three runs below are recorded.
    requestIds.length = 0;
    // The three start without waiting for each other: `a` is sent, `b` waits, and `c` takes the
    // place of `b`. The ids 1 and 3 show that `b` had used up number 2 without being posted.
    const results = await Promise.all(
      ["a", "b", "c"].map((regex) =>
        engines.match("javascript", { regex, flags: "g", testString: "abc" }),
      ),
    );
    // The page outlives this test, so the real method is put back for the tests after it.
    Worker.prototype.postMessage = postMessage;
    return { statuses: results.map(({ status }) => status), requestIds };
  }, engines);
  expect(statuses).toEqual(["success", "aborted", "success"]);
  expect(requestIds).toEqual([1, 3]);
});

test("what an engine rejects comes back in its own words", async () => {
  const results = await page.evaluate(async (engines) => {
    const payload = { regex: "b(.)", flags: "g", testString: "abc" };
    return [
      await engines.match("javascript", { ...payload, regex: "(" }),
      await engines.substitute("javascript", { ...payload, substString: "\\x" }),
    ];
  }, engines);
  expect(results).toEqual([
    { status: "engine-error", error: expect.stringContaining("Unterminated group") },
    { status: "engine-error", error: expect.stringContaining("\\x") },
  ]);
});

// From place 0 the group takes `abcab`, which does not follow the hyphen, and shorter captures do
// not reach the hyphen. From place 3 it takes `ab`, so the match is `ab-ab`, from 3 to 8. With
// `$1` in its place, `abc` and `ab` make `abcab`.
test("a reference to a group finds what the browser's own search passes over", async () => {
  const { runs, needsHelp } = await page.evaluate(async (engines) => {
    const payload = { regex: "(\\w+)-\\1", flags: "g", testString: "abcab-ab" };
    return {
      runs: [
        await engines.match("javascript", payload),
        await engines.substitute("javascript", { ...payload, substString: "$1" }),
      ],
      needsHelp: !new RegExp(payload.regex).test(payload.testString),
    };
  }, engines);
  expect(runs).toMatchObject([
    { data: { result: { packedMatchResult: { offsets: { 0: 3, 1: 8 } } } } },
    { data: { result: "abcab" } },
  ]);
  if (!needsHelp) console.warn("This browser needs no lookahead in engines/javascript any more.");
});

// A million matches with a thousand letters each would make a text of 1,000,000,000 characters.
test("a result that is too large for the host is told as the user reads it", async () => {
  const result = await page.evaluate(
    (engines) =>
      engines.substitute("javascript", {
        regex: "a",
        flags: "g",
        testString: "a".repeat(1_000_000),
        substString: "b".repeat(1000),
      }),
    engines,
  );
  expect(result).toEqual({ status: "engine-error", error: "ENGINE_MEMORY_ERROR" });
});
