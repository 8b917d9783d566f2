/*
 * Tests the runners without a browser or an engine, with `FakeWorker` in place of the global
 * `Worker`. Each fake adds itself to `FakeWorker.all`, so the order there is the order of
 * creation, and its `isTerminated` tells whether the code under test ended it. A test sets
 * `FakeWorker.answer` before it starts a run that should succeed; otherwise runs stay open.
 */
import type { MatchWorkerResult } from "@sievelab/engines";
import { createUniformGroupLayout } from "@sievelab/engines";
import type { RegexFlavor } from "@sievelab/regex-parser";
import type { WorkerReply, WorkerRunRequest } from "@sievelab/worker-client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { loadEngineAhead } from "./flavor-worker-client.ts";
import { createMatchRunner, createSubstRunner } from "./runners.ts";

type Reply = WorkerReply<MatchWorkerResult>;

/** Answers a request with what `answer` makes of it; undefined leaves it without an answer. */
class FakeWorker {
  static all: FakeWorker[] = [];
  static answer: (requestId: number) => Reply | undefined;

  onmessage: ((event: { data: Reply }) => void) | null = null;
  isTerminated = false;

  constructor(readonly url: URL) {
    FakeWorker.all.push(this);
    // Told in a microtask, since `onmessage` can be set only after the constructor has returned.
    queueMicrotask(() => this.onmessage?.({ data: { type: "ready" } }));
  }

  postMessage({ requestId }: WorkerRunRequest<unknown, unknown>): void {
    const reply = FakeWorker.answer(requestId);
    if (reply) queueMicrotask(() => this.onmessage?.({ data: reply }));
  }

  terminate(): void {
    this.isTerminated = true;
  }
}

beforeEach(() => {
  FakeWorker.all = [];
  FakeWorker.answer = () => undefined;
  vi.stubGlobal("Worker", FakeWorker);
});

afterEach(() => {
  vi.unstubAllGlobals();
});

const payload = { regex: "b", flags: "g", testString: "ab", delimiter: "/" };

function matchOptions(flavor: RegexFlavor) {
  return {
    signal: new AbortController().signal,
    workerOptions: { flavor, isDebugging: false, calculateSteps: false },
  };
}

function substOptions(flavor: RegexFlavor) {
  return { signal: new AbortController().signal, workerOptions: { flavor } };
}

test("hands over the matches with their text", async () => {
  // Offsets 1 to 2 in the text `ab` cover the `b` that is expected below.
  const packedMatchResult = { offsets: Int32Array.of(1, 2), ...createUniformGroupLayout(1, 1) };
  const data: MatchWorkerResult = { packedMatchResult, time: 1, debugTrace: null, steps: null };
  FakeWorker.answer = (requestId) => ({ type: "success", requestId, payload: data });
  const run = await createMatchRunner().runMatch(payload, matchOptions("javascript"));
  if (run.status !== "success") throw new Error(run.status);
  expect(run.data.result.getMatch(0)[0]!.content).toBe("b");
});

test("the first run of a flavour takes the engine that was loaded ahead", async () => {
  const runner = createMatchRunner();
  loadEngineAhead("python");
  loadEngineAhead("java");
  // No answer comes, so the run is not awaited; only the workers that exist matter here.
  void runner.runMatch(payload, matchOptions("java"));
  // Its engine is there by now.
  loadEngineAhead("java");
  // Loading Java ended the Python worker. The run took over the Java one, and the last call made
  // no third.
  expect(FakeWorker.all.map(({ isTerminated }) => isTerminated)).toEqual([true, false]);
  void runner.runMatch(payload, matchOptions("rust"));
  expect(FakeWorker.all.map(({ isTerminated }) => isTerminated)).toEqual([true, true, false]);
});

test("a run of another flavour ends the worker and the runs before it", async () => {
  const runner = createSubstRunner();
  const first = runner.runSubst({ ...payload, substString: "" }, substOptions("golang"));
  // Both `golang` runs share one worker, the second queued behind the first. The change of flavour
  // must settle both, or the promise of the queued one would stay open for ever.
  const waiting = runner.runSubst({ ...payload, substString: "" }, substOptions("golang"));
  const second = runner.runSubst({ ...payload, substString: "" }, substOptions("javascript"));
  await expect(first).resolves.toEqual({ status: "aborted" });
  await expect(waiting).resolves.toEqual({ status: "aborted" });
  expect(FakeWorker.all.map(({ isTerminated }) => isTerminated)).toEqual([true, false]);
  runner.dispose();
  await expect(second).resolves.toEqual({ status: "aborted" });
  expect(FakeWorker.all[1]!.isTerminated).toBe(true);
});
