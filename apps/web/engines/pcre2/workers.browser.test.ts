/*
 * Runs the two PCRE2 workers in a browser page through `WorkerClient` and checks what comes back:
 * matches, marks, errors, steps, traces and replaced texts. The requests of one call share a
 * client and run in order, so later ones also show that the engine still works after an error.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

type WorkerClientModule = typeof import("@sievelab/worker-client");

/**
 * The options belong to the request and not to the worker, so one worker can be asked for plain
 * matches, then steps, then a trace.
 */
interface Request {
  payload: object;
  workerOptions: object;
}

/** Sends the requests one after the other to one worker of this folder and answers its outcomes. */
async function runInWorker(program: string, requests: Request[]) {
  const page = await openModulePage();
  // The function is run inside the page, where nothing of this module is in scope; what it needs
  // comes in the argument list.
  const outcomes = await page.evaluate(
    async ([clientUrl, workerUrl, requests]) => {
      const { WorkerClient }: WorkerClientModule = await import(clientUrl);
      const client = new WorkerClient(() => new Worker(workerUrl, { type: "module" }));
      const outcomes = [];
      for (const { payload, workerOptions } of requests) {
        // Nobody aborts this signal, so a run ends by its outcome or by the timeout of ten
        // seconds.
        const signal = new AbortController().signal;
        const outcome = await client.run(payload, { signal, workerOptions, timeoutMs: 10_000 });
        // The arrays would come out of the page as records.
        outcomes.push(
          JSON.stringify(outcome, (_, value) =>
            ArrayBuffer.isView(value) ? Array.from(value as Int32Array) : value,
          ),
        );
      }
      // Disposed of only after the last outcome, since all requests share this client.
      client.dispose();
      return outcomes;
    },
    [
      "/packages/worker-client/src/index.ts",
      `/apps/web/engines/pcre2/${program}`,
      requests,
    ] as const,
  );
  expect(page.errors).toEqual([]);
  return outcomes.map((outcome) => JSON.parse(outcome));
}

test("the match worker loads its engine and answers with matches, errors, steps and traces", async () => {
  // Options given by a case override the defaults before them.
  const request = (regex: string, flags: string, testString: string, options = {}): Request => ({
    payload: { regex, flags, testString, delimiter: "/" },
    workerOptions: { flavor: "pcre2", isDebugging: false, calculateSteps: false, ...options },
  });
  // In the last request no "b" follows the 30 letters, so the nested repetition backtracks through
  // very many ways and is sure to reach the limit of 50 events.
  const outcomes = await runInWorker("match-worker.ts", [
    request("(?<y>\\d{4})-(\\d\\d)", "gm", "2024-05\n2025-11"),
    request("(*MARK:a)x", "g", "x"),
    request("(", "", ""),
    request("a", "g", "aaa", { calculateSteps: true }),
    request("(a+)+b", "", "a".repeat(30), { isDebugging: true, debugEventLimit: 50 }),
  ]);
  // The first match covers 0–7 with groups at 0–4 and 5–7; the line break stands at 7, so the
  // second starts at 8. Group names are listed by group number, with null for the whole match and
  // for the unnamed group.
  expect(outcomes).toMatchObject([
    {
      status: "success",
      data: {
        packedMatchResult: {
          offsets: [0, 7, 0, 4, 5, 7, 8, 15, 8, 12, 13, 15],
          matchGroupOffsets: [0, 3, 6],
          groupNames: [null, "y", null],
        },
        debugTrace: null,
        steps: null,
        time: expect.any(Number),
      },
    },
    { status: "success", data: { packedMatchResult: { marks: { 0: "a" } } } },
    { status: "engine-error", error: "missing closing parenthesis - offset: 1" },
    { status: "success", data: { steps: expect.any(Number) } },
    { status: "success", data: { debugTrace: { limitReached: "events" }, steps: null } },
  ]);
  // The trace must hold exactly as many events as its limit allows, which the partial comparison
  // above does not check.
  expect(outcomes[4].data.debugTrace.events).toHaveLength(50);
});

test("the substitution worker replaces and extracts", async () => {
  const request = (substString: string, extractionMode: boolean): Request => ({
    payload: { regex: "b(.)", flags: "g", testString: "abc bd", delimiter: "/", substString },
    workerOptions: { flavor: "pcre2", extractionMode },
  });
  // The pattern has one group, so `$2` in the last request names a group that does not exist.
  const outcomes = await runInWorker("subst-worker.ts", [
    request("<$1>", false),
    request("<$1>", true),
    request("$2", false),
  ]);
  // "bc" and "bd" are replaced: the first result keeps the "a" and the space around them,
  // extraction drops both. The error arrives as a number, not as text.
  expect(outcomes).toMatchObject([
    { status: "success", data: { result: "a<c> <d>", replacements: 2 } },
    { status: "success", data: { result: "<c><d>", replacements: 2 } },
    { status: "engine-error", error: -49 },
  ]);
});
