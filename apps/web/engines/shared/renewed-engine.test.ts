/*
 * Checks when `createRenewedEngine` keeps its engine and when it makes another. Engines are
 * numbered as they are made, so the number that a later run sees tells whether the earlier one was
 * given up.
 */
import { EngineError } from "@sievelab/worker-client";
import { expect, test } from "vitest";
import { createRenewedEngine, STACK_EXHAUSTED } from "./renewed-engine.ts";

/**
 * A WebAssembly page has 64 KiB.
 */
const PAGES_PER_MB = 16;

function createCountedEngine() {
  let count = 0;
  const withEngine = createRenewedEngine(() => {
    count++;
    const memory = new WebAssembly.Memory({ initial: 1 });
    return { number: count, module: { memory, malloc: () => 0, free() {} } };
  });
  return { withEngine, currentNumber: () => withEngine(({ number }) => number) };
}

// The last column is the number of the engine that serves the next run: 1 if it was kept, 2 if it
// was replaced.
test.each<[string, unknown, error: unknown, next: number]>([
  ["the engine's own answer", new EngineError(-8), { value: -8 }, 1],
  ["a lack of memory", new EngineError("Out of memory"), { value: "Out of memory" }, 2],
  ["a full call stack", new RangeError("Maximum call stack"), { value: STACK_EXHAUSTED }, 2],
  [
    "a full data stack",
    new WebAssembly.RuntimeError("memory access out of bounds"),
    { value: STACK_EXHAUSTED },
    2,
  ],
  ["any other trap", new WebAssembly.RuntimeError("unreachable"), { message: "unreachable" }, 2],
])("after %s the right engine goes on", (_, thrown, error, next) => {
  const { withEngine, currentNumber } = createCountedEngine();
  const fail = () =>
    withEngine(() => {
      throw thrown;
    });
  expect(fail).toThrow(expect.objectContaining(error));
  // Asked twice, because a replacement must be kept as well: 2 and then 3 would mean a new engine
  // for each run.
  expect([currentNumber(), currentNumber()]).toEqual([next, next]);
});

test("an engine that took very much memory is given up with it", () => {
  const { withEngine, currentNumber } = createCountedEngine();
  withEngine(({ module }) => module.memory.grow(100 * PAGES_PER_MB));
  expect(currentNumber()).toBe(1);
  // The first growth leaves about 100 MB, below the usual limit of 256 MB; this one brings the
  // same memory to about 300 MB, so the next run gets engine 2.
  withEngine(({ module }) => module.memory.grow(200 * PAGES_PER_MB));
  expect(currentNumber()).toBe(2);
});
