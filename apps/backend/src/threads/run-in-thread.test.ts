/*
 * Expects four endings from `runInThread`: an answer, the time limit, the memory limit, and a
 * rejection with the thread's own error.
 */
import { expect, test } from "vitest";
import { runInThread } from "./run-in-thread.ts";

const program = new URL("./thread.fixture.ts", import.meta.url);

const run = (work: string, timeLimit = 20_000) =>
  runInThread<string>(program, work, { timeLimit, memoryLimit: 64 });

test("a thread answers, or is ended at its limit, while the server goes on", async () => {
  // Not awaited yet, so the next thread has to run beside this one.
  const endless = run("time", 1500);
  expect(await run("answer")).toBe("done");
  expect(await endless).toBe("time");
  expect(await run("memory")).toBe("memory");
  await expect(run("fault")).rejects.toThrow("broken");
});
