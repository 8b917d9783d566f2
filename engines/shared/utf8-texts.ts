import { allocate, type CompiledModule } from "./engine-memory.ts";

const encoder = new TextEncoder();
const decoder = new TextDecoder("utf-8", { ignoreBOM: true });

/** A text in engine memory; the length counts the bytes of its UTF-8 form. */
export interface EngineBytes {
  pointer: number;
  length: number;
}

/** Copies a text in as UTF-8, where U+FFFD stands for a lone surrogate; the caller frees the copy. */
export function copyUtf8ToEngine(module: CompiledModule, text: string): EngineBytes {
  const bytes = encoder.encode(text);
  const pointer = allocate(module, Math.max(1, bytes.length));
  new Uint8Array(module.memory.buffer, pointer, bytes.length).set(bytes);
  return { pointer, length: bytes.length };
}

/** Reads `length` bytes of UTF-8. */
export function readUtf8(module: CompiledModule, pointer: number, length: number): string {
  return decoder.decode(new Uint8Array(module.memory.buffer, pointer >>> 0, length));
}

/** Reads UTF-8 up to a zero. */
export function readTerminatedUtf8(module: CompiledModule, pointer: number): string {
  const start = pointer >>> 0;
  const end = new Uint8Array(module.memory.buffer).indexOf(0, start);
  return readUtf8(module, start, end - start);
}
