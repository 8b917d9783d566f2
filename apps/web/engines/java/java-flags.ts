/** The flag constants of Java's `Pattern`; the letter g stands beside them and has none. */
const FLAG_BITS: ReadonlyMap<string, number> = new Map([
  ["d", 1], // UNIX_LINES
  ["i", 2], // CASE_INSENSITIVE
  ["x", 4], // COMMENTS
  ["m", 8], // MULTILINE
  ["s", 32], // DOTALL
  ["u", 64], // UNICODE_CASE
  ["U", 256], // UNICODE_CHARACTER_CLASS
  ["g", 0],
]);

/** Turns flag letters into the bits that Java takes; a letter that it does not know is an error. */
export function getJavaFlagBits(flags: string): number {
  let bits = 0;
  for (const letter of flags) {
    const bit = FLAG_BITS.get(letter);
    if (bit === undefined) throw new Error(`Unknown java flag ${letter}`);
    bits |= bit;
  }
  return bits;
}
