/*
 * Checks when a renewed engine keeps its module and when it starts another. The engine under test
 * does whatever work a test hands it and answers with its own serial number as the count of
 * replacements, which tells which start served the run.
 */
import { EngineError } from "@sievelab/worker-client";
import { expect, test } from "vitest";
import { createRenewedEngine, STACK_EXHAUSTED } from "./renewed-engine.ts";
import { substitute } from "./test-runs.ts";

/**
 * A page of WebAssembly memory is 64 KiB.
 */
const PAGES_PER_MB = 16;

/** Answers a function that has an engine do some work, and tells how often the engine was started. */
function createCountedEngine() {
  let count = 0;
  let work: (memory: WebAssembly.Memory) => void;
  const start = () => {
    const memory = new WebAssembly.Memory({ initial: 1 });
    return { number: ++count, module: { memory } };
  };
  const engine = createRenewedEngine(start, {
    match: () => expect.unreachable(),
    substitute({ number, module }) {
      work(module.memory);
      return { result: "", replacements: number };
    },
  });
  return (todo: typeof work = () => {}) => {
    // Set before the call, since the engine reads `work` only while it runs.
    work = todo;
    return substitute(engine, ["", "", "", ""]).replacements;
  };
}

// `next` is the number of the engine that serves the runs after the failure: 1 if the module was
// kept, 2 if it was started anew.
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
  const run = createCountedEngine();
  const fail = () => {
    throw thrown;
  };
  expect(() => run(fail)).toThrow(expect.objectContaining(error));
  // The second run shows that the new engine is kept and not started again each time.
  expect([run(), run()]).toEqual([next, next]);
});

test("an engine that took very much memory is given up with it", () => {
  const run = createCountedEngine();
  run((memory) => memory.grow(100 * PAGES_PER_MB));
  expect(run()).toBe(1);
  // Together with the 100 MB from before this passes the limit of 256 MB. The run itself still
  // succeeds; only the next one gets a new engine.
  run((memory) => memory.grow(200 * PAGES_PER_MB));
  expect(run()).toBe(2);
});
