import { type CompiledModule, readTerminatedUtf16, readUtf16 } from "./engine-memory.ts";

/** What both generations of PCRE tell of the named groups of a pattern. */
interface NameTable {
  address: number;
  entryCount: number;
  /** In code units. */
  entryLength: number;
  /** Groups of the pattern, without the whole match. */
  captureCount: number;
}

/** Reads the names by group number, with 0 for the whole match. */
export function readNameTable(
  module: CompiledModule,
  { address, entryCount, entryLength, captureCount }: NameTable,
): (string | null)[] {
  const names = new Array<string | null>(captureCount + 1).fill(null);
  for (let index = 0; index < entryCount; index++) {
    // An entry is the group's number in one code unit, then its name up to a zero.
    const entry = address + 2 * entryLength * index;
    const group = readUtf16(module, entry, 1).charCodeAt(0);
    names[group] = readTerminatedUtf16(module, entry + 2);
  }
  return names;
}
