import { readFlagBits } from "../shared/flag-bits.ts";

/** The flag constants of Java's `Pattern`; the letter g stands beside them and has none. */
const flagConstants = {
  d: 1, // UNIX_LINES
  i: 2, // CASE_INSENSITIVE
  x: 4, // COMMENTS
  m: 8, // MULTILINE
  s: 32, // DOTALL
  u: 64, // UNICODE_CASE
  U: 256, // UNICODE_CHARACTER_CLASS
  g: 0,
};

export const getJavaFlagBits = (flags: string): number =>
  readFlagBits(flags, flagConstants, (letter) => `Unknown java flag ${letter}`);
