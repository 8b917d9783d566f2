import { EngineError } from "@sievelab/worker-client";

/** A match run and a substitution run know different flags and options. */
export type Pcre2Mode = "match" | "subst";

/** PCRE2's option words for a text of flag letters. */
export interface Pcre2Options {
  /** For pcre2_compile. */
  optionBits: number;
  /** For pcre2_set_compile_extra_options. */
  extraOptionBits: number;
  /** For pcre2_substitute; 0 in a match run. */
  matchBits: number;
  globalMatch: boolean;
}

const COMPILE_OPTIONS = new Map([
  ["i", 0x00000008], // PCRE2_CASELESS
  ["m", 0x00000400], // PCRE2_MULTILINE
  ["s", 0x00000020], // PCRE2_DOTALL
  ["x", 0x00000080], // PCRE2_EXTENDED
  ["n", 0x00002000], // PCRE2_NO_AUTO_CAPTURE
  ["u", 0x000a0000], // PCRE2_UTF, PCRE2_UCP
  ["U", 0x00040000], // PCRE2_UNGREEDY
  ["A", 0x80000000], // PCRE2_ANCHORED
  ["C", 0x00200000], // PCRE2_ALT_CIRCUMFLEX
  ["D", 0x00000010], // PCRE2_DOLLAR_ENDONLY
  ["E", 0x00000001], // PCRE2_ALLOW_EMPTY_CLASS
  ["J", 0x00000040], // PCRE2_DUPNAMES
  ["N", 0x00000200], // PCRE2_MATCH_UNSET_BACKREF
  ["X", 0x00000002], // PCRE2_ALT_BSUX
  ["Y", 0x00010000], // PCRE2_NO_START_OPTIMIZE
  ["Z", 0x00000004], // PCRE2_AUTO_CALLOUT
]);

const EXTRA_COMPILE_OPTIONS = new Map([
  ["r", 0x00000080], // PCRE2_EXTRA_CASELESS_RESTRICT
]);

const SUBSTITUTE_OPTIONS = new Map([
  ["g", 0x00000100], // PCRE2_SUBSTITUTE_GLOBAL
  ["Q", 0x00020000], // PCRE2_SUBSTITUTE_REPLACEMENT_ONLY
]);

/** PCRE2_SUBSTITUTE_EXTENDED and PCRE2_SUBSTITUTE_UNSET_EMPTY. */
const SUBSTITUTE_ALWAYS = 0x00000600;

/** Turns flag letters into option words; a letter that the mode does not know is an error. */
export function parsePcre2Flags(flags: string, mode: Pcre2Mode): Pcre2Options {
  const options: Pcre2Options = {
    optionBits: 0,
    extraOptionBits: 0,
    matchBits: mode === "subst" ? SUBSTITUTE_ALWAYS : 0,
    globalMatch: flags.includes("g"),
  };
  for (const letter of flags) {
    const compile = COMPILE_OPTIONS.get(letter);
    const extra = EXTRA_COMPILE_OPTIONS.get(letter);
    const substitute = mode === "subst" ? SUBSTITUTE_OPTIONS.get(letter) : undefined;
    if (!compile && !extra && !substitute && letter !== "g") {
      throw new EngineError(`Unknown option '${letter}' supplied.`);
    }
    options.optionBits |= compile ?? 0;
    options.extraOptionBits |= extra ?? 0;
    options.matchBits |= substitute ?? 0;
  }
  // The operators above give signed words, the library's are unsigned.
  options.optionBits >>>= 0;
  return options;
}
