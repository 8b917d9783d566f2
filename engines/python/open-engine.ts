/*
 * Loads CPython's script, program and prepared memory side by side and starts one runtime.
 * createRenewedEngine gets a function that puts this same runtime back to its prepared state and
 * wraps it in a new Python engine, to which match and replace requests then go.
 */
import { loadPacked } from "../shared/built-files.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { createPythonEngine } from "./python-engine.ts";
import { restoreImage } from "./source/memory-image.ts";
import { createRegexCalls } from "./source/regex-calls.ts";
import { type CreateRuntime, startRuntime } from "./source/runtime.ts";
import { substitute } from "./substitute.ts";

/** Each new start begins with the memory that the build has prepared. */
export async function openEngine(mostMemory?: number) {
  const scriptUrl = new URL("../built/python/runtime.mjs", import.meta.url).href;
  const programUrl = new URL("../built/python/python.wasm.packed", import.meta.url);
  const imageUrl = new URL("../built/python/memory.packed", import.meta.url);
  const [script, program, image]: [{ default: CreateRuntime }, WebAssembly.Module, ArrayBuffer] =
    await Promise.all([
      import(/* @vite-ignore */ scriptUrl),
      WebAssembly.compileStreaming(loadPacked(programUrl, "application/wasm")),
      loadPacked(imageUrl).then((file) => file.arrayBuffer()),
    ]);
  const runtime = await startRuntime(script.default, program, { mostMemory });
  const restingStack = runtime.stackSave();
  return createRenewedEngine(
    () => {
      // The stack pointer is a global of the program, outside its memory, so the image alone would
      // not reset it after a run that broke off midway.
      runtime.stackRestore(restingStack);
      restoreImage(runtime, new Uint8Array(image));
      // createRegexCalls looks up the helpers in Python's memory and allocates there, so the image
      // has to be in place first.
      return createPythonEngine(createRegexCalls(runtime));
    },
    {
      match: ({ runMatch }, { regex, flags, testString }) => ({
        packedMatchResult: runMatch(regex, flags, testString),
      }),
      substitute,
    },
  );
}
