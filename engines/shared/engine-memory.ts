import { EngineError, type EngineErrorValue } from "@sievelab/worker-client";

/** What every compiled engine module exports. Addresses count bytes from the start of its memory. */
export interface CompiledModule {
  memory: WebAssembly.Memory;
  malloc(bytes: number): number;
  free(address: number): void;
}

const MOST_BYTES = 0xffffffff;

/**
 * Reserves a block of engine memory; `free` gives it back. Growing the memory detaches every view of
 * it, so take views after the last call into the module.
 */
export function allocate(
  module: CompiledModule,
  bytes: number,
  error: EngineErrorValue = "Out of memory",
): number {
  // A size past 4 GB would lose its upper bits on the way in. Addresses come out as signed numbers:
  // those above 2 GB would be negative.
  const address = bytes > MOST_BYTES ? 0 : module.malloc(bytes) >>> 0;
  if (address === 0) throw new EngineError(error);
  return address;
}

/** Copies a text in as UTF-16 code units with a terminating zero; the caller frees the copy. */
export function copyUtf16ToEngine(module: CompiledModule, text: string): number {
  const address = allocate(module, 2 * text.length + 2);
  const units = new Uint16Array(module.memory.buffer, address, text.length + 1);
  for (let index = 0; index < text.length; index++) units[index] = text.charCodeAt(index);
  units[text.length] = 0;
  return address;
}

/** Ten times as fast as the way below, but it would replace lone surrogates, so it refuses them. */
const strictDecoder = new TextDecoder("utf-16le", { fatal: true, ignoreBOM: true });

/** A call with more arguments than this could exhaust the call stack. */
const UNITS_AT_ONCE = 32_768;

/** Reads `length` UTF-16 code units as they are, lone surrogates included. */
export function readUtf16(module: CompiledModule, address: number, length: number): string {
  const units = new Uint16Array(module.memory.buffer, address >>> 0, length);
  try {
    return strictDecoder.decode(units);
  } catch {
    let text = "";
    for (let start = 0; start < length; start += UNITS_AT_ONCE) {
      text += String.fromCharCode(...units.subarray(start, start + UNITS_AT_ONCE));
    }
    return text;
  }
}

/** Reads UTF-16 code units up to a zero. */
export function readTerminatedUtf16(module: CompiledModule, address: number): string {
  const start = (address >>> 0) / 2;
  const end = new Uint16Array(module.memory.buffer).indexOf(0, start);
  return readUtf16(module, address, end - start);
}

/** Reads an unsigned 32-bit word. */
export function readWord(module: CompiledModule, address: number): number {
  return new DataView(module.memory.buffer).getUint32(address >>> 0, true);
}

export function writeWord(module: CompiledModule, address: number, value: number): void {
  new DataView(module.memory.buffer).setUint32(address >>> 0, value, true);
}
