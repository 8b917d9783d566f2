const NOT_SUPPORTED = 52;

/**
 * The imports of C++ modules: their standard library could ask for files and settings, which an engine
 * never does.
 */
export const noSystemCalls: WebAssembly.Imports = {
  wasi_snapshot_preview1: new Proxy({}, { get: () => () => NOT_SUPPORTED }),
};
