import type { PythonRuntime } from "./runtime.ts";

/**
 * All that Python is, once started, lies in its memory. So it is started only when the engine is
 * built, and what its memory then holds is put into that of every fresh runtime: a tenth of the time.
 */
export function captureImage(runtime: PythonRuntime): Uint8Array<ArrayBuffer> {
  const memory = runtime.HEAPU8;
  const end = memory.findLastIndex((byte) => byte !== 0) + 1;
  return memory.slice(0, end);
}

export function restoreImage(runtime: PythonRuntime, image: Uint8Array): void {
  runtime.HEAPU8.set(image);
  runtime.HEAPU8.fill(0, image.length);
}
