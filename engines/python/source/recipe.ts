/*
 * Builds the files that the Python engine is opened from. It starts the runtime of the pyodide
 * package with the standard library at hand, initializes Python, runs the helpers and then keeps a
 * copy of the memory. The script and program are passed on beside that copy.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { gzipSync } from "node:zlib";
import type { EngineRecipe } from "../../build/engine-recipe.ts";
import { captureImage } from "./memory-image.ts";
import { type PythonRuntime, startRuntime } from "./runtime.ts";

const PACKAGE = "pyodide";

/** Loads what the helpers import and makes the memory ready to be kept. */
const FINISH = `
import gc
re.compile("(a)").sub(r"\\\\1", "a")
gc.collect()
gc.freeze()
`;

function runProgram(runtime: PythonRuntime, program: string): void {
  const address = runtime.stringToNewUTF8(program);
  const result = runtime._PyRun_SimpleString(address);
  // Freed before the result is looked at, so that a failing program leaves nothing behind either.
  runtime._free(address);
  if (result !== 0) throw new Error("Python could not run the engine's helpers");
}

/** CPython with its `re` loaded; the rest of its library stays out of the product. */
export const recipe: EngineRecipe = {
  archives: [],
  async build({ packageFolder }) {
    const read = (file: string) => readFileSync(join(packageFolder(PACKAGE), file));
    const scriptPath = join(packageFolder(PACKAGE), "pyodide.asm.mjs");
    const { default: createRuntime } = await import(pathToFileURL(scriptPath).href);
    const program = read("pyodide.asm.wasm");
    const runtime = await startRuntime(createRuntime, await WebAssembly.compile(program), {
      // The library goes into the runtime's file system and not into the output, so whatever the
      // engine needs from it must be imported before the memory is captured.
      prepare({ FS }) {
        FS.mkdirTree("/lib/python3.14/lib-dynload");
        FS.writeFile("/lib/python314.zip", read("python_stdlib.zip"));
      },
    });
    runtime._Py_InitializeEx(0);
    runProgram(runtime, readFileSync(join(import.meta.dirname, "helpers.py"), "utf8"));
    // Uses the name re without importing it, so it relies on the helpers having run in the same
    // main module.
    runProgram(runtime, FINISH);
    // The image is full of addresses that hold for this very program, so these files must be
    // replaced together.
    return {
      "python/runtime.mjs": read("pyodide.asm.mjs"),
      "python/python.wasm.packed": gzipSync(program),
      "python/memory.packed": gzipSync(captureImage(runtime)),
      "licences/python.txt": readFileSync(join(import.meta.dirname, "licences.txt"), "utf8"),
    };
  },
};
