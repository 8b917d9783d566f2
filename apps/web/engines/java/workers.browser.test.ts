/*
 * Runs the two Java workers in a browser page through `WorkerClient` and checks the outcomes they
 * send back. The helper sends all payloads of a call through one client, so a case that fails is
 * followed by others that must still succeed.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

/**
 * Gives types to the import below, whose address is a variable and tells the compiler nothing.
 */
type WorkerClientModule = typeof import("@sievelab/worker-client");

/** Runs the payloads one after the other in one worker of this folder, as the page would. */
async function runInWorker(program: string, payloads: object[], extractionMode = false) {
  const page = await openModulePage();
  // This function runs inside the page and cannot see the variables of the test, so addresses,
  // payloads and mode are passed as arguments.
  const outcomes = await page.evaluate(
    async ([clientUrl, workerUrl, payloads, extractionMode]) => {
      const { WorkerClient }: WorkerClientModule = await import(clientUrl);
      const client = new WorkerClient(() => new Worker(workerUrl, { type: "module" }));
      const { signal } = new AbortController();
      const workerOptions = { flavor: "java", extractionMode };
      const outcomes: string[] = [];
      for (const payload of payloads) {
        // Each run is awaited before the next begins, which keeps the outcomes in the order of the
        // payloads.
        const outcome = await client.run(payload, { signal, workerOptions, timeoutMs: 10_000 });
        // The arrays would come out of the page as records.
        outcomes.push(
          JSON.stringify(outcome, (_, value) =>
            ArrayBuffer.isView(value) ? Array.from(value as Int32Array) : value,
          ),
        );
      }
      client.dispose();
      return outcomes;
    },
    [
      "/packages/worker-client/src/index.ts",
      `/apps/web/engines/java/${program}`,
      payloads,
      extractionMode,
    ] as const,
  );
  // Errors that the page recorded fail the test even if the outcomes look right.
  expect(page.errors).toEqual([]);
  return outcomes.map((outcome) => JSON.parse(outcome));
}

test("the match worker answers with matches and with Java's errors", async () => {
  // In "2024 x" the first match sets group y to 0–4 and leaves group 2 at -1, -1; the second, "x"
  // at 5–6, does the reverse. Each match fills three pairs, hence the group offsets 0, 3 and 6.
  const payload = { regex: "(?<y>\\d{4})|(x)", flags: "g", testString: "2024 x", delimiter: '"' };
  // A repeated group over 200,000 characters must not exhaust the stack; group 1 keeps its last
  // round, 199,999 to 200,000.
  const longText = "ab".repeat(100_000);
  expect(
    await runInWorker("match-worker.ts", [
      payload,
      { ...payload, regex: "a{2,1}" },
      { ...payload, flags: "y" },
      { ...payload, regex: "(a|b)*", flags: "", testString: longText },
      { ...payload, regex: "(?:".repeat(1300) + ")".repeat(1300), flags: "", testString: "" },
    ]),
  ).toMatchObject([
    {
      status: "success",
      data: {
        packedMatchResult: {
          offsets: [0, 4, 0, 4, -1, -1, 5, 6, -1, -1, 5, 6],
          matchGroupOffsets: [0, 3, 6],
          groupNums: [0, 1, 2, 0, 1, 2],
        },
        debugTrace: null,
        steps: null,
        time: expect.any(Number),
      },
    },
    { status: "engine-error", error: "Illegal repetition range near index 5" },
    { status: "engine-error", error: "Unknown java flag y" },
    {
      status: "success",
      data: {
        packedMatchResult: {
          offsets: [0, longText.length, longText.length - 1, longText.length],
        },
      },
    },
    { status: "success", data: { packedMatchResult: { offsets: [0, 0] } } },
  ]);
});

test("the substitution worker replaces and extracts", async () => {
  // The pattern finds "bc" and "bd". The doubled backslash sends `\n` as two characters, which the
  // engine itself must turn into a line break.
  const payload = { regex: "b(.)", flags: "g", testString: "abc bd", delimiter: '"' };
  const payloads = [
    { ...payload, substString: "<$1\\n>" },
    { ...payload, substString: "$5" },
  ];
  // The pattern has one group, so `$5` is an error in both modes.
  const error = { status: "engine-error", error: "No group 5" };
  expect(await runInWorker("subst-worker.ts", payloads)).toMatchObject([
    { status: "success", data: { result: "a<c\n> <d\n>", replacements: 2 } },
    error,
  ]);
  // Extraction leaves out the "a" and the space that stand outside the matches.
  expect(await runInWorker("subst-worker.ts", payloads, true)).toMatchObject([
    { status: "success", data: { result: "<c\n><d\n>", replacements: 2 } },
    error,
  ]);
});
