/** The flag constants of `java.util.regex.Pattern`. */
export const Flag = {
  UNIX_LINES: 1,
  CASE_INSENSITIVE: 2,
  COMMENTS: 4,
  MULTILINE: 8,
  LITERAL: 16,
  DOTALL: 32,
  UNICODE_CASE: 64,
  CANON_EQ: 128,
  UNICODE_CHARACTER_CLASS: 256,
} as const;

/** The letters of `(?…)`. */
export const INLINE_FLAGS: ReadonlyMap<string, number> = new Map([
  ["i", Flag.CASE_INSENSITIVE],
  ["m", Flag.MULTILINE],
  ["s", Flag.DOTALL],
  ["d", Flag.UNIX_LINES],
  ["u", Flag.UNICODE_CASE],
  ["c", Flag.CANON_EQ],
  ["x", Flag.COMMENTS],
  ["U", Flag.UNICODE_CHARACTER_CLASS | Flag.UNICODE_CASE],
]);
