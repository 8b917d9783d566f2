import type { MatchPayload } from "../engine.ts";
import { readFlagBits } from "../shared/flag-bits.ts";

/** The flags as the library's RegexOptions; g is none of them. */
const regexOptions = {
  g: 0,
  i: 1,
  m: 2,
  n: 4,
  s: 16,
  x: 32,
  R: 64,
  N: 1024,
};

/** What the library takes of a pattern and its flags. */
export function readDotnetPattern({ regex, flags, delimiter }: MatchPayload) {
  return {
    // In a verbatim string two double quotes stand for one; raw strings have longer delimiters.
    pattern: delimiter === '"' ? regex.replaceAll('""', '"') : regex,
    options: readFlagBits(flags, regexOptions, (letter) => `Unknown flag '${letter}'`),
    isGlobal: flags.includes("g"),
  };
}
