/*
 * Runs `WorkerClient` against real module workers in a browser page, each made from a source
 * string through a blob URL. The table of cases goes through `runInWorker`, which carries the
 * outcome of one run back from the page to the test. The last test keeps one client for two runs,
 * to check the order in which a result and a timer arrive.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

const packageUrl = "/packages/worker-client/src/index.ts";

/** Runs one request in a real worker made of this source, which can use the package's exports as `server`. */
async function runInWorker(source: string, payload: unknown) {
  const page = await openModulePage();
  const outcome = await page.evaluate(
    async ([url, source, payload]) => {
      const { WorkerClient }: typeof import("./index.ts") = await import(url);
      // A module loaded from a blob URL cannot resolve a path such as `/packages/…`, so the import
      // needs the absolute address.
      const program = `import * as server from ${JSON.stringify(new URL(url, location.href))};${source}`;
      const client = new WorkerClient(
        () =>
          new Worker(URL.createObjectURL(new Blob([program], { type: "text/javascript" })), {
            type: "module",
          }),
      );
      const outcome = await client.run(payload, {
        signal: new AbortController().signal,
        workerOptions: "some options",
      });
      client.dispose();
      return outcome;
    },
    [packageUrl, source, payload] as const,
  );
  // The client prevents the default of a worker's error event, so cases that throw in the worker
  // must leave nothing here either.
  expect(page.errors).toEqual([]);
  await page.close();
  return outcome;
}

// The phase follows from whether "ready" came first: the rejection after `postReady()` counts as
// "run", the one without it as "init". Both match only part of the text, since the browser words
// the message of an uncaught error.
test.each([
  [
    "answers with the result",
    "server.serveRuns((payload, options) => ({ payload: [payload, options] }))",
    { status: "success", data: [7, "some options"] },
  ],
  [
    "answers with the engine's code",
    "server.serveRuns(() => { throw new server.EngineError(-47) })",
    { status: "engine-error", error: -47 },
  ],
  [
    "answers with the message of an unexpected error",
    "server.serveRuns(() => { throw new Error('no such group') })",
    { status: "engine-error", error: "no such group" },
  ],
  [
    "reports an engine that cannot be loaded",
    "await Promise.reject(new Error('no engine')).catch((error) => server.postFatalError('init', error.message))",
    { status: "fatal-error", phase: "init", error: "no engine" },
  ],
  [
    "passes on a rejection that nothing handled",
    "server.postReady(); Promise.reject(new Error('lost'))",
    { status: "fatal-error", phase: "run", error: expect.stringContaining("lost") },
  ],
  [
    "passes on an error while it starts",
    "await Promise.reject(new Error('no engine'))",
    { status: "fatal-error", phase: "init", error: expect.stringContaining("no engine") },
  ],
])("%s", async (_, source, expected) => {
  expect(await runInWorker(source, 7)).toEqual(expected);
});

test("a page that waits for a result has it before anything else happens", async () => {
  const page = await openModulePage();
  const events = await page.evaluate(async (url) => {
    const { WorkerClient }: typeof import("./index.ts") = await import(url);
    const program = `import { serveRuns } from ${JSON.stringify(new URL(url, location.href))};
      serveRuns((text) => ({ payload: { text, places: Int32Array.of(-1, 2) } }));`;
    const address = URL.createObjectURL(new Blob([program], { type: "text/javascript" }));
    const client = new WorkerClient(() => new Worker(address, { type: "module" }));
    const { signal } = new AbortController();
    // Leaves the worker ready, so that the next run is posted from a microtask instead of waiting
    // for a "ready" message in a later task.
    await client.run("loads the worker", { signal, workerOptions: null });
    const events: unknown[] = [];
    // Set before the run, so the timer is already due or nearly so while the page blocks for its
    // result. An answer that came only as a message could land after "task".
    const nextTask = new Promise((resolve) => setTimeout(resolve)).then(() => events.push("task"));
    void client
      .run("é", { signal, workerOptions: null, patienceMs: 10_000 })
      .then((outcome) => events.push(outcome));
    await nextTask;
    client.dispose();
    return events;
  }, packageUrl);
  // Text beyond ASCII and a typed array with a negative number must both survive the way through
  // shared memory.
  const data = { text: "é", places: Int32Array.of(-1, 2) };
  expect(events).toEqual([{ status: "success", data }, "task"]);
  await page.close();
});
