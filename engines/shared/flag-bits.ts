import { EngineError } from "@sievelab/worker-client";

/** Joins the bits that an engine has for each flag letter; a letter that it does not know is an error. */
export function readFlagBits(
  flags: string,
  bits: Readonly<Record<string, number>>,
  describeUnknown: (letter: string) => string,
): number {
  let word = 0;
  for (const letter of flags) {
    const bit = bits[letter];
    if (bit === undefined) throw new EngineError(describeUnknown(letter));
    word |= bit;
  }
  return word;
}
