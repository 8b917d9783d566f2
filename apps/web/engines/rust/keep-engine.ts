import { EngineError } from "@sievelab/worker-client";
import { createRustEngine, type RustEngine } from "./rust-engine.ts";
import { createRustModule } from "./rust-module.ts";

/**
 * The crate's module does not get back all that a freed pattern took: half a megabyte is lost with a `\w`.
 * So it is given up when it has grown to this size.
 */
const MOST_KEPT_BYTES = 64 * 1024 * 1024;

/** Answers a function that runs work on an engine, and makes a new one where the last one is used up. */
export function keepRustEngine(program: WebAssembly.Module) {
  const create = () => createRustEngine(createRustModule(program));
  // At once, since a run's time is taken from it.
  let kept: RustEngine | undefined = create();
  return <Result>(work: (engine: RustEngine) => Result): Result => {
    const engine = kept ?? create();
    kept = undefined;
    try {
      const result = work(engine);
      kept = engine;
      return result;
    } catch (error) {
      if (error instanceof EngineError) kept = engine;
      throw hasNoMemory(error) ? new EngineError("Out of memory") : error;
    } finally {
      if (engine.getMemorySize() > MOST_KEPT_BYTES) kept = undefined;
    }
  };
}

/** The crate traps only where it gets no memory; the host says so when a text is too long for it. */
function hasNoMemory(error: unknown): boolean {
  return error instanceof WebAssembly.RuntimeError || error instanceof RangeError;
}
