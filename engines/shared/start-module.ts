import type { CompiledModule } from "./engine-memory.ts";

const NOT_SUPPORTED = 52;

/** C++ modules import these, as their library could ask for files and settings; an engine never does. */
const noSystemCalls = new Proxy({}, { get: () => () => NOT_SUPPORTED });

/**
 * Starts a module that `engines/build.ts` made. `Exports` must say what its build exports: nothing
 * compares the two.
 */
export function startModule<Exports extends CompiledModule>(
  program: WebAssembly.Module,
  imports: WebAssembly.Imports = {},
): Exports {
  const { exports } = new WebAssembly.Instance(program, {
    wasi_snapshot_preview1: noSystemCalls,
    ...imports,
  });
  const module = exports as unknown as Exports & { _initialize(): void };
  module._initialize();
  return module;
}
