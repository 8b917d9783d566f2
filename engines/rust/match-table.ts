import { EngineError } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-error-codes.ts";

/** Room for a few million positions is kept for the next search. */
const MOST_KEPT_NUMBERS = 2 ** 23;

/** Takes down the matches that the crate's module hands over while it searches. */
export function createMatchTable() {
  let positions = new Int32Array(0);
  let filled = 0;
  let matchCount = 0;
  let isFull = false;
  /** The module's memory in words. It has no length once the memory has grown. */
  let words = new Uint32Array(0);

  function grow(length: number): void {
    try {
      const larger = new Int32Array(2 * length + 1024);
      larger.set(positions);
      positions = larger;
    } catch {
      // The module cannot be stopped on its way.
      isFull = true;
    }
  }

  return {
    clear(): void {
      if (positions.length > MOST_KEPT_NUMBERS) positions = new Int32Array(0);
      filled = matchCount = 0;
      isFull = false;
    },

    /** `source/hand-over-matches.ts` tells what stands at the address. */
    add(memory: WebAssembly.Memory, match: number): void {
      matchCount++;
      if (words.length === 0) words = new Uint32Array(memory.buffer);
      const first = words[(match >>> 2) + 3]! >>> 2;
      const length = words[(match >>> 2) + 4]!;
      if (filled + length > positions.length) grow(filled + length);
      if (isFull) return;
      for (let index = first; index < first + length; index++) {
        positions[filled++] = words[index]! - 1;
      }
    },

    count: () => matchCount,

    /** Start and end of every group of every match, in bytes; -1 for a group that took no part. */
    read(): Int32Array<ArrayBuffer> {
      if (isFull) throw new EngineError(EngineErrorCode.MATCH_RESULT_MEMORY_ERROR);
      return positions.slice(0, filled);
    },
  };
}
