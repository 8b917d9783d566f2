import { restoreImage } from "../../../../engines/python/memory-image.ts";
import { createRegexCalls } from "../../../../engines/python/regex-calls.ts";
import { type CreateRuntime, startRuntime } from "../../../../engines/python/runtime.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { createPythonEngine, type PythonEngine } from "./python-engine.ts";

/** What the engine's build made. */
export interface PythonProducts {
  createRuntime: CreateRuntime;
  program: WebAssembly.Module;
  image: Uint8Array;
}

/** Starts Python; the answer runs work on it, and begins with a fresh memory where a run broke the last. */
export async function startPythonEngine(
  { createRuntime, program, image }: PythonProducts,
  mostMemory?: number,
): Promise<<Result>(work: (engine: PythonEngine) => Result) => Result> {
  const runtime = await startRuntime(createRuntime, program, { mostMemory });
  const restingStack = runtime.stackSave();
  return createRenewedEngine(() => {
    runtime.stackRestore(restingStack);
    restoreImage(runtime, image);
    return createPythonEngine(createRegexCalls(runtime));
  });
}
