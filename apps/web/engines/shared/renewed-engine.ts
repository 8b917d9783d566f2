import { EngineError } from "@sievelab/worker-client";
import { isOutOfMemoryError } from "../engine-errors.ts";
import type { CompiledModule } from "./engine-memory.ts";

/** An engine's memory grows but never shrinks. One that a run leaves with more than this is given up. */
const MOST_KEPT_BYTES = 256 * 1024 * 1024;

/** Says that a pattern led the engine into more nested calls than its stack holds. */
export const STACK_EXHAUSTED = "The regex engine ran out of stack space.";

/**
 * Answers a function that runs work on an engine, and makes a new engine where the last one cannot be
 * used again: a trap in the middle of a call leaves its memory in no known state.
 */
export function createRenewedEngine<Engine extends { module: CompiledModule }>(
  create: () => Engine,
): <Result>(work: (engine: Engine) => Result) => Result {
  // At once, since a run's time is taken from it.
  let kept: Engine | undefined = create();
  return (work) => {
    const engine = kept ?? create();
    kept = undefined;
    try {
      const result = work(engine);
      kept = engine;
      return result;
    } catch (error) {
      // After an answer of its own an engine goes on as before, unless it had no room to tidy up.
      if (error instanceof EngineError && !isOutOfMemoryError(error.value)) kept = engine;
      throw isStackOverflow(error) ? new EngineError(STACK_EXHAUSTED) : error;
    } finally {
      if (engine.module.memory.buffer.byteLength > MOST_KEPT_BYTES) kept = undefined;
    }
  };
}

/**
 * A module has two stacks: the host's, and one for its own data at the start of its memory, below which
 * there is nothing to write to.
 */
function isStackOverflow(error: unknown): boolean {
  return (
    error instanceof RangeError ||
    (error instanceof WebAssembly.RuntimeError && /out of bounds/.test(error.message))
  );
}
