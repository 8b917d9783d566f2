import type { RegexFlavor } from "@sievelab/regex-parser";
import { EngineError } from "@sievelab/worker-client";

const BASIC = 8;

const COMPILE_FLAGS = new Map([
  ["i", 1],
  ["m", 2],
  ["s", 4],
  ["g", 0], // asks for all matches
]);

/** The bits for the engine's compile call; both flavours run on one engine. */
export function parsePosixFlags(flavor: RegexFlavor, flags: string): number {
  if (flavor !== "posix_ere" && flavor !== "posix_bre") {
    throw new EngineError(`Flavor '${flavor}' does not use the POSIX engine`);
  }
  let bits = flavor === "posix_bre" ? BASIC : 0;
  for (const letter of flags) {
    const bit = COMPILE_FLAGS.get(letter);
    if (bit === undefined) throw new EngineError(`Unsupported POSIX flag '${letter}'`);
    bits |= bit;
  }
  return bits;
}
