import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { WorkerReply, WorkerRunRequest } from "./protocol.ts";
import { WorkerClient, type WorkerPort } from "./worker-client.ts";

class FakeWorker implements WorkerPort {
  onmessage: WorkerPort["onmessage"] = null;
  onerror: WorkerPort["onerror"] = null;
  isTerminated = false;
  readonly received: WorkerRunRequest<string, null>[] = [];

  postMessage(message: WorkerRunRequest<string, null>): void {
    if (message.payload === "unsendable") throw new Error("could not be cloned");
    this.received.push(message);
  }

  terminate(): void {
    this.isTerminated = true;
  }

  reply(reply: WorkerReply<string>): void {
    this.onmessage?.(new MessageEvent("message", { data: reply }));
  }

  fail(message?: string): void {
    // Node has no ErrorEvent.
    this.onerror?.(Object.assign(new Event("error"), { message }) as ErrorEvent);
  }

  get receivedIds(): number[] {
    return this.received.map(({ requestId }) => requestId);
  }
}

let workers: FakeWorker[];
let client: WorkerClient<string, null, string>;

beforeEach(() => {
  vi.useFakeTimers();
  workers = [];
  client = new WorkerClient(() => {
    const worker = new FakeWorker();
    workers.push(worker);
    return worker;
  });
});

afterEach(() => {
  vi.useRealTimers();
});

function run(payload: string, signal = new AbortController().signal, timeoutMs?: number) {
  return client.run(payload, { signal, workerOptions: null, timeoutMs });
}

/** Starts a run and brings it as far as the worker. */
async function runPosted(payload: string, signal?: AbortSignal) {
  const outcome = run(payload, signal);
  const worker = workers.at(-1)!;
  worker.reply({ type: "ready" });
  await vi.advanceTimersByTimeAsync(0);
  expect(worker.received.at(-1)?.payload).toBe(payload);
  // In a record, since an async function would wait for a bare promise.
  return { outcome, worker };
}

test("of three quick runs the second gives way and the worker sees the first and third", async () => {
  const outcomes = [run("a"), run("b"), run("c")];
  const worker = workers[0]!;
  worker.reply({ type: "ready" });
  await expect(outcomes[1]).resolves.toEqual({ status: "aborted" });
  expect(worker.receivedIds).toEqual([1]);

  worker.reply({ type: "success", requestId: 1, payload: "A" });
  await expect(outcomes[0]).resolves.toEqual({ status: "success", data: "A" });
  worker.reply({ type: "engine-error", requestId: 3, error: -47 });
  await expect(outcomes[2]).resolves.toEqual({ status: "engine-error", error: -47 });
  expect(worker.receivedIds).toEqual([1, 3]);
  expect(workers).toHaveLength(1);
});

test("an aborted signal costs neither a worker nor a request id", async () => {
  await expect(run("a", AbortSignal.abort())).resolves.toEqual({ status: "aborted" });
  expect(workers).toHaveLength(0);
  const { worker } = await runPosted("b");
  expect(worker.receivedIds).toEqual([1]);
});

test("a run aborted after it was sent keeps its place until the worker answers", async () => {
  const controller = new AbortController();
  const { outcome, worker } = await runPosted("a", controller.signal);
  controller.abort();
  await expect(outcome).resolves.toEqual({ status: "aborted" });

  const next = run("b");
  await vi.advanceTimersByTimeAsync(1000);
  expect(worker.receivedIds).toEqual([1]);
  worker.reply({ type: "success", requestId: 1, payload: "too late" });
  await vi.advanceTimersByTimeAsync(0);
  expect(worker.receivedIds).toEqual([1, 2]);
  worker.reply({ type: "success", requestId: 2, payload: "B" });
  await expect(next).resolves.toEqual({ status: "success", data: "B" });
  expect(worker.isTerminated).toBe(false);
});

test("a run aborted after it was sent is still ended by its time limit", async () => {
  const controller = new AbortController();
  const { worker } = await runPosted("a", controller.signal);
  controller.abort();
  const next = run("b");
  await vi.advanceTimersByTimeAsync(2000);
  expect(worker.isTerminated).toBe(true);
  workers[1]!.reply({ type: "ready" });
  workers[1]!.reply({ type: "success", requestId: 2, payload: "B" });
  await expect(next).resolves.toEqual({ status: "success", data: "B" });
});

test("a waiting run can be aborted by itself", async () => {
  const { outcome, worker } = await runPosted("a");
  const controller = new AbortController();
  const waiting = run("b", controller.signal);
  controller.abort();
  await expect(waiting).resolves.toEqual({ status: "aborted" });
  worker.reply({ type: "success", requestId: 1, payload: "A" });
  await expect(outcome).resolves.toEqual({ status: "success", data: "A" });
  expect(worker.receivedIds).toEqual([1]);
});

test("an abort while the worker loads leaves the worker to the next run", async () => {
  const controller = new AbortController();
  const first = run("a", controller.signal);
  controller.abort();
  await expect(first).resolves.toEqual({ status: "aborted" });
  const { worker } = await runPosted("b");
  expect(workers).toHaveLength(1);
  expect(worker.receivedIds).toEqual([2]);
});

test("a run aborted in the same breath never occupies a loaded worker", async () => {
  const { worker } = await runPosted("a");
  worker.reply({ type: "success", requestId: 1, payload: "A" });
  const controller = new AbortController();
  run("b", controller.signal);
  controller.abort();
  run("c");
  await vi.advanceTimersByTimeAsync(0);
  expect(worker.receivedIds).toEqual([1, 3]);
});

test("a worker that does not load is given up after 15 seconds, whatever the run's limit", async () => {
  const first = run("a", undefined, 100);
  const second = run("b");
  await vi.advanceTimersByTimeAsync(14_999);
  expect(workers[0]!.isTerminated).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  await expect(first).resolves.toEqual({
    status: "fatal-error",
    phase: "init",
    error: "Unable to load worker, bailed after 15 seconds",
  });
  expect(workers[0]!.isTerminated).toBe(true);
  workers[1]!.reply({ type: "ready" });
  workers[1]!.reply({ type: "success", requestId: 2, payload: "B" });
  await expect(second).resolves.toEqual({ status: "success", data: "B" });
});

test("a run over its limit ends the worker, and only a loaded one serves the next run", async () => {
  const { outcome, worker } = await runPosted("a");
  const next = run("b");
  await vi.advanceTimersByTimeAsync(1999);
  expect(worker.isTerminated).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  await expect(outcome).resolves.toEqual({ status: "timeout" });
  expect(worker.isTerminated).toBe(true);

  const fresh = workers[1]!;
  await vi.advanceTimersByTimeAsync(5000);
  expect(fresh.receivedIds).toEqual([]);
  fresh.reply({ type: "ready" });
  fresh.reply({ type: "success", requestId: 2, payload: "B" });
  await expect(next).resolves.toEqual({ status: "success", data: "B" });
});

test("a run gets two seconds at most once another one waits, however long its own limit", async () => {
  const slow = run("a", undefined, 20_000);
  workers[0]!.reply({ type: "ready" });
  await vi.advanceTimersByTimeAsync(1500);
  const next = run("b", undefined, 20_000);
  await vi.advanceTimersByTimeAsync(499);
  expect(workers[0]!.isTerminated).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  await expect(slow).resolves.toEqual({ status: "timeout" });

  workers[1]!.reply({ type: "ready" });
  await vi.advanceTimersByTimeAsync(15_000);
  run("c");
  await vi.advanceTimersByTimeAsync(0);
  await expect(next).resolves.toEqual({ status: "timeout" });
});

test("replies to other requests, from ended workers and of unknown kinds change nothing", async () => {
  const { outcome, worker } = await runPosted("a");
  worker.reply({ type: "success", requestId: 7, payload: "stray" });
  worker.reply({ type: "engine-error", requestId: 0, error: "stray" });
  worker.onmessage?.(new MessageEvent("message", { data: { type: "progress", requestId: 1 } }));
  worker.fail("crashed");
  await expect(outcome).resolves.toMatchObject({ status: "fatal-error" });

  const next = run("b");
  worker.reply({ type: "success", requestId: 2, payload: "from the grave" });
  worker.fail("again");
  workers[1]!.reply({ type: "ready" });
  workers[1]!.reply({ type: "success", requestId: 2, payload: "B" });
  await expect(next).resolves.toEqual({ status: "success", data: "B" });
});

test.each<[string, (worker: FakeWorker) => void, object]>([
  [
    "an uncaught error while it loads",
    (worker) => worker.fail("no such module"),
    { phase: "init", error: "no such module" },
  ],
  [
    "an uncaught error without a text",
    (worker) => {
      worker.reply({ type: "ready" });
      worker.fail();
    },
    { phase: "run", error: "Unhandled worker error" },
  ],
  [
    "a fatal report, even about an old request",
    (worker) => {
      worker.reply({ type: "ready" });
      worker.reply({ type: "fatal-error", phase: "run", error: "broken", requestId: 99 });
    },
    { phase: "run", error: "broken" },
  ],
])(
  "%s ends the worker and the active run; the waiting one gets a new worker",
  async (_, fail, expected) => {
    const first = run("a");
    const second = run("b");
    fail(workers[0]!);
    await expect(first).resolves.toEqual({ status: "fatal-error", ...expected });
    expect(workers[0]!.isTerminated).toBe(true);
    workers[1]!.reply({ type: "ready" });
    workers[1]!.reply({ type: "success", requestId: 2, payload: "B" });
    await expect(second).resolves.toEqual({ status: "success", data: "B" });
  },
);

test("a payload that cannot be sent fails alone", async () => {
  const first = run("unsendable");
  const second = run("b");
  workers[0]!.reply({ type: "ready" });
  await expect(first).resolves.toEqual({
    status: "fatal-error",
    phase: "init",
    error: "could not be cloned",
  });
  await vi.advanceTimersByTimeAsync(0);
  workers[0]!.reply({ type: "success", requestId: 2, payload: "B" });
  await expect(second).resolves.toEqual({ status: "success", data: "B" });
  expect(workers).toHaveLength(1);
});

test("a worker that cannot be made fails every run that asks for it", async () => {
  client = new WorkerClient(() => {
    throw new Error("No worker here");
  });
  const failure = { status: "fatal-error", phase: "init", error: "No worker here" };
  await expect(run("a")).resolves.toEqual(failure);
  await expect(run("b")).resolves.toEqual(failure);
});

test("dispose aborts everything and leaves a client that can run again", async () => {
  const { outcome, worker } = await runPosted("a");
  const waiting = run("b");
  client.dispose();
  await expect(outcome).resolves.toEqual({ status: "aborted" });
  await expect(waiting).resolves.toEqual({ status: "aborted" });
  expect(worker.isTerminated).toBe(true);
  expect((await runPosted("c")).worker.receivedIds).toEqual([3]);
  expect(workers).toHaveLength(2);
});
