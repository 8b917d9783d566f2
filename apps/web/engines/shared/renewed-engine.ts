import { EngineError } from "@sievelab/worker-client";
import { isOutOfMemoryError } from "../engine-errors.ts";

/** When an engine is given up, and what that tells. */
export interface Renewal {
  /** Memory grows but never shrinks: an engine that a run leaves with more than this is given up. */
  mostKeptBytes: number;
  /** Says why a run broke off in the middle, or nothing, where the error speaks for itself. */
  explain(error: unknown): string | undefined;
}

/** Says that a pattern led the engine into more nested calls than its stack holds. */
export const STACK_EXHAUSTED = "The regex engine ran out of stack space.";

const usualRenewal: Renewal = {
  mostKeptBytes: 256 * 1024 * 1024,
  explain: (error) => (isStackOverflow(error) ? STACK_EXHAUSTED : undefined),
};

/**
 * Answers a function that runs work on an engine, and makes a new engine where the last one cannot be
 * used again: a trap in the middle of a call leaves its memory in no known state.
 */
export function createRenewedEngine<Engine extends { module: { memory: WebAssembly.Memory } }>(
  create: () => Engine,
  { mostKeptBytes, explain } = usualRenewal,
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
      if (!(error instanceof EngineError)) {
        const reason = explain(error);
        throw reason === undefined ? error : new EngineError(reason);
      }
      // After an answer of its own an engine goes on as before, unless it had no room to tidy up.
      if (!isOutOfMemoryError(error.value)) kept = engine;
      throw error;
    } finally {
      if (engine.module.memory.buffer.byteLength > mostKeptBytes) kept = undefined;
    }
  };
}

/**
 * A module has two stacks: the host's, and one for its own data at the start of its memory, below which
 * there is nothing to write to.
 */
function isStackOverflow(error: unknown): boolean {
  return (
    (error instanceof RangeError && /call stack/.test(error.message)) ||
    (error instanceof WebAssembly.RuntimeError && /out of bounds/.test(error.message))
  );
}
