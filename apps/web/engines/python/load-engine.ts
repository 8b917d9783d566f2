/*
 * Fetches the script, the program and the memory image of the Python build side by side, and
 * starts an engine from them.
 */
import imageUrl from "../../../../engines/dist/python/memory.packed?url";
import programUrl from "../../../../engines/dist/python/python.wasm.packed?url";
import scriptUrl from "../../../../engines/dist/python/runtime.mjs?url";
import type { CreateRuntime } from "../../../../engines/python/runtime.ts";
import { fetchPacked } from "../shared/packed-file.ts";
import { startPythonEngine } from "./start-engine.ts";

/** Loads the engine for a worker; each worker has one of its own. */
export async function loadPythonEngine() {
  // If one of the three fails, the whole load rejects and nothing is started. `compileStreaming`
  // takes only a response of type `application/wasm`, so that type is passed along.
  const [script, program, image]: [{ default: CreateRuntime }, WebAssembly.Module, ArrayBuffer] =
    await Promise.all([
      import(/* @vite-ignore */ scriptUrl),
      WebAssembly.compileStreaming(fetchPacked(programUrl, "application/wasm")),
      fetchPacked(imageUrl, "application/octet-stream").then((file) => file.arrayBuffer()),
    ]);
  return startPythonEngine({
    createRuntime: script.default,
    program,
    image: new Uint8Array(image),
  });
}
