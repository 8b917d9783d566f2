import { readFlagBits } from "../shared/flag-bits.ts";

const compileOptions = {
  i: 0x00000001, // PCRE_CASELESS
  m: 0x00000002, // PCRE_MULTILINE
  s: 0x00000004, // PCRE_DOTALL
  x: 0x00000008, // PCRE_EXTENDED
  A: 0x00000010, // PCRE_ANCHORED
  C: 0x00004000, // PCRE_AUTO_CALLOUT
  D: 0x00000020, // PCRE_DOLLAR_ENDONLY
  E: 0x00000020, // PCRE_DOLLAR_ENDONLY
  J: 0x00080000, // PCRE_DUPNAMES
  N: 0x00001000, // PCRE_NO_AUTO_CAPTURE
  U: 0x00000200, // PCRE_UNGREEDY
  X: 0x00000040, // PCRE_EXTRA
  Y: 0x04000000, // PCRE_NO_START_OPTIMIZE
  u: 0x20000800, // PCRE_UCP, PCRE_UTF16
  P: 0x00000800, // PCRE_UTF16
  g: 0, // asks for all matches
  S: 0, // once asked for a closer study of the pattern
};

/** The option word for pcre16_compile. */
export const parsePcreFlags = (flags: string): number =>
  readFlagBits(flags, compileOptions, (letter) => `Unknown option '${letter}' supplied.`);
