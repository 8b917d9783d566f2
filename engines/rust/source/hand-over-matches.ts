import { createHash } from "node:crypto";

/** The module of rregex 1.13.1. All numbers below hold for it alone. */
const KNOWN_MODULE = "ee360fc3cd0162de0ddf27b1cb510027dc581f0ae3dc03ded3dcb9e04e82227d";

/** The place in the module's code of the function that turns a match into a JavaScript record. */
const RECORD_MATCH = 92;

const CODE_SECTION = 10;

// Functions by their numbers, in LEB128.
const STRING_GET = [0x02];
const FREE = [0xa6, 0x08];

const get = (local: number) => [0x20, local];
const tee = (local: number) => [0x22, local];
const constant = (...leb128: number[]) => [0x41, ...leb128];
const load = (offset: number) => [0x28, 2, offset];
const store = (offset: number) => [0x36, 2, offset];
const call = (leb128: number[]) => [0x10, ...leb128];
const NO_VALUE = [0xd0, 0x6f];
const SUBTRACT = [0x6b];
const SHIFT_LEFT = [0x74];
const END = [0x0b];

/**
 * Takes the result's address and a match, which it must drop. In 32-bit words, the match has in the third the
 * room for positions, in the fourth their address, in the fifth their number (start + 1 and end + 1 of every
 * group, 0 for one that took no part), and in the sixth the address of what all matches share.
 */
const HAND_OVER = [
  // No locals of its own.
  [0],
  // The import was for a text from JavaScript, which we never ask for.
  [get(1), NO_VALUE, call(STRING_GET)],
  // One user less; the pattern itself stays one.
  [get(1), load(20), tee(2), get(2), load(0), constant(1), SUBTRACT, store(0)],
  [get(1), load(12), get(1), load(8), constant(2), SHIFT_LEFT, constant(4), call(FREE)],
  // No error, and "undefined" by its place in the table of JavaScript values.
  [get(0), constant(0), store(0)],
  [get(0), constant(0x80, 0x01), store(4)],
  END,
].flat(2);

/**
 * Lets the module hand over the address of each match (by the import `__wbindgen_string_get`) where it would
 * build a record of objects, lists and texts, which takes three times as long as the search.
 */
export function handOverMatches(module: Uint8Array): Uint8Array {
  if (createHash("sha256").update(module).digest("hex") !== KNOWN_MODULE) {
    throw new Error("rregex has another module, in which its functions must be found anew");
  }
  // Behind the marker and the version.
  let at = 8;
  while (module[at] !== CODE_SECTION) at = skipSized(module, at + 1);
  const size = at + 1;
  const content = readNumber(module, size).next;
  let start = readNumber(module, content).next;
  for (let index = 0; index < RECORD_MATCH; index++) start = skipSized(module, start);
  const end = skipSized(module, start);
  const sectionEnd = skipSized(module, size);

  const code = Buffer.concat([
    module.subarray(content, start),
    writeNumber(HAND_OVER.length),
    Uint8Array.from(HAND_OVER),
    module.subarray(end, sectionEnd),
  ]);
  return Buffer.concat([
    module.subarray(0, size),
    writeNumber(code.length),
    code,
    module.subarray(sectionEnd),
  ]);
}

/** The place behind something that begins with its size. */
function skipSized(bytes: Uint8Array, at: number): number {
  const { value, next } = readNumber(bytes, at);
  return next + value;
}

/** Reads a number in LEB128. */
function readNumber(bytes: Uint8Array, at: number): { value: number; next: number } {
  let value = 0;
  for (let shift = 0; ; shift += 7) {
    const byte = bytes[at++]!;
    value |= (byte & 0x7f) << shift;
    if (byte < 0x80) return { value, next: at };
  }
}

function writeNumber(value: number): Uint8Array {
  const bytes: number[] = [];
  for (; value >= 0x80; value >>>= 7) bytes.push((value & 0x7f) | 0x80);
  return Uint8Array.from([...bytes, value]);
}
