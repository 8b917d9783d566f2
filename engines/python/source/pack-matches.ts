import type { PythonRuntime } from "./runtime.ts";

/**
 * Where a match object keeps the start and end of each group, counted in 32-bit words. Reading them
 * there takes a tenth of the time that its methods need.
 */
const MARKS = 10;

/** Before the groups stand the number of matches and that of groups in each. */
const HEADER = 2;

/**
 * Writes the matches of an iterator into a new block of 32-bit words: for every group its start and
 * end in code points, then in UTF-16 code units. Answers null when the memory does not suffice.
 */
export function packMatches(
  runtime: PythonRuntime,
  iterator: number,
  { groupCount, isGlobal, subject }: { groupCount: number; isGlobal: boolean; subject: Uint8Array },
): { block: number; length: number } | null {
  const utf16 = mapToUtf16(subject);
  const wordsInMatch = 4 * groupCount;
  let capacity = HEADER + 64 * wordsInMatch;
  let length = HEADER;
  let matchCount = 0;
  let block = runtime._malloc(4 * capacity);
  if (block === 0) return null;

  for (;;) {
    const match = matchCount === 0 || isGlobal ? runtime._PyIter_Next(iterator) : 0;
    if (match === 0) break;
    matchCount++;
    if (length + wordsInMatch > capacity) {
      capacity *= 2;
      const larger = runtime._realloc(block, 4 * capacity);
      if (larger === 0) {
        runtime._Py_DecRef(match);
        runtime._free(block);
        return null;
      }
      block = larger;
    }
    const words = runtime.HEAP32;
    const marks = (match >>> 2) + MARKS;
    let target = (block >>> 2) + length;
    for (let mark = marks; mark < marks + 2 * groupCount; mark += 2) {
      const start = words[mark]!;
      const end = words[mark + 1]!;
      words[target++] = start;
      words[target++] = end;
      // A group that took no part stands at -1.
      words[target++] = start < 0 || !utf16 ? start : utf16[start]!;
      words[target++] = end < 0 || !utf16 ? end : utf16[end]!;
    }
    length += wordsInMatch;
    runtime._Py_DecRef(match);
  }
  runtime.HEAP32.set([matchCount, groupCount], block >>> 2);
  return { block, length: 4 * length };
}

/**
 * Where each code point of a UTF-8 text begins in UTF-16, and where the text ends; null when both
 * counts agree everywhere.
 */
function mapToUtf16(text: Uint8Array): Uint32Array | null {
  // Only characters that take four bytes here take two code units there.
  if (!text.some((byte) => byte >= 0xf0)) return null;
  const starts = new Uint32Array(text.length + 1);
  let codePoint = 0;
  let unit = 0;
  for (const byte of text) {
    const isStart = (byte & 0xc0) !== 0x80;
    if (!isStart) continue;
    starts[codePoint++] = unit;
    unit += byte >= 0xf0 ? 2 : 1;
  }
  starts[codePoint] = unit;
  return starts;
}
