import imageUrl from "../../../../engines/dist/python/memory.bin?url";
import programUrl from "../../../../engines/dist/python/python.wasm?url";
import scriptUrl from "../../../../engines/dist/python/runtime.mjs?url";
import type { CreateRuntime } from "../../../../engines/python/runtime.ts";
import { startPythonEngine } from "./start-engine.ts";

async function loadImage(): Promise<Uint8Array> {
  const { body } = await fetch(imageUrl);
  if (!body) throw new Error("The memory of the Python engine is missing.");
  const unpacked = body.pipeThrough(new DecompressionStream("gzip"));
  return new Uint8Array(await new Response(unpacked).arrayBuffer());
}

/** Loads the engine for a worker; each worker has one of its own. */
export async function loadPythonEngine() {
  const [script, program, image]: [{ default: CreateRuntime }, WebAssembly.Module, Uint8Array] =
    await Promise.all([
      import(/* @vite-ignore */ scriptUrl),
      WebAssembly.compileStreaming(fetch(programUrl)),
      loadImage(),
    ]);
  return startPythonEngine({ createRuntime: script.default, program, image });
}
