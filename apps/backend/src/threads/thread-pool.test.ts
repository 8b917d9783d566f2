/*
 * Checks how a `ThreadPool` reuses and replaces its threads, shares them among askers and limits a
 * line.
 */
import { expect, test } from "vitest";
import { PoolBusyError, ThreadPool } from "./thread-pool.ts";

const program = new URL("./thread.fixture.ts", import.meta.url);

/**
 * With a single thread, questions have to queue, which makes their order visible.
 */
const createPool = (timeLimit = 100_000) =>
  new ThreadPool<string, number>(program, { timeLimit, memoryLimit: 64, size: 1 });

test("threads stay for the next question; one that is lost is replaced", async () => {
  const pool = createPool();
  const ask = (question: string) => pool.ask(question, { name: "anna" });
  const first = await ask("thread");
  expect(await ask("thread")).toBe(first);
  expect(await ask("memory")).toBe("memory");
  // The thread that ran out of memory was replaced, so another id answers.
  expect(await ask("thread")).not.toBe(first);
  await expect(ask("fault")).rejects.toThrow("broken");
  expect(await ask("thread")).toBeTypeOf("number");
});

test("who asks much waits behind who asks once, and waiting counts for neither", async () => {
  const pool = createPool(500);
  // Each gets its own 500 ms from the moment it is served, though the third waits about 1000 ms
  // before that.
  const endless = [1, 2, 3].map(() => pool.ask("time", { name: "greedy" }));
  let isGreedyDone = false;
  const greedy = Promise.all(endless).finally(() => {
    isGreedyDone = true;
  });
  // Once the first greedy question is taken, the rest of that line moves behind anna's, so hers
  // comes second.
  expect(await pool.ask("thread", { name: "anna" })).toBeTypeOf("number");
  expect(isGreedyDone).toBe(false);
  expect(await greedy).toEqual(["time", "time", "time"]);
});

test("what nobody waits for any more is not begun, and a line has an end", async () => {
  const pool = createPool(500);
  const left = pool.ask("time", { name: "anna", signal: AbortSignal.abort() });
  // All are asked before the thread is ready: the aborted question and 99 of these fill the line
  // of 100, and the last is refused.
  const many = Array.from({ length: 100 }, () => pool.ask("thread", { name: "anna" }));
  const results = await Promise.allSettled(many);
  expect(await left).toBe("time");
  const refused = results.filter((result) => result.status === "rejected");
  expect(refused.map(({ reason }) => reason)).toEqual([expect.any(PoolBusyError)]);
});
