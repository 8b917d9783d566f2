import type { RegexFlavor } from "@sievelab/regex-parser";
import { EngineError } from "@sievelab/worker-client";
import { readFlagBits } from "../shared/flag-bits.ts";

const BASIC = 8;

const compileFlags = {
  i: 1,
  m: 2,
  s: 4,
  g: 0, // asks for all matches
};

/** The bits for the engine's compile call; both flavours run on one engine. */
export function parsePosixFlags(flavor: RegexFlavor, flags: string): number {
  if (flavor !== "posix_ere" && flavor !== "posix_bre") {
    throw new EngineError(`Flavor '${flavor}' does not use the POSIX engine`);
  }
  const bits = readFlagBits(flags, compileFlags, (letter) => `Unsupported POSIX flag '${letter}'`);
  return flavor === "posix_bre" ? bits | BASIC : bits;
}
