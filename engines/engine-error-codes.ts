import type { EngineErrorValue } from "@sievelab/worker-client";

/**
 * What engines report instead of a message of their own.
 *
 * The numbers are the libraries' own return values. Those of the two PCRE generations overlap, and
 * a number is read by its value alone, whichever engine sent it.
 */
export const EngineErrorCode = {
  UNKNOWN_ERROR: "UNKNOWN_ERROR",
  PATTERN_ERROR: "PATTERN_ERROR",
  TIMEOUT_ERROR: "TIMEOUT_ERROR",
  FAILED_TO_INITIALIZE_ENGINE: "FAILED_TO_INITIALIZE_ENGINE",
  POSIX_ERROR_COMPLEXITY: "POSIX_ERROR_COMPLEXITY",
  JAVA_STACK_ERROR: "JAVA_STACK_ERROR",
  ENGINE_MEMORY_ERROR: "ENGINE_MEMORY_ERROR",

  MATCH_RESULT_MEMORY_ERROR: -2147483648,

  PCRE_ERROR_NOMATCH: -1,
  PCRE_ERROR_NULL: -2,
  PCRE_ERROR_BADOPTION: -3,
  PCRE_ERROR_BADMAGIC: -4,
  PCRE_ERROR_UNKNOWN_OPCODE: -5,
  PCRE_ERROR_NOMEMORY: -6,
  PCRE_ERROR_NOSUBSTRING: -7,
  PCRE_ERROR_MATCHLIMIT: -8,
  PCRE_ERROR_CALLOUT: -9,
  PCRE_ERROR_BADUTF8: -10,
  PCRE_ERROR_BADUTF8_OFFSET: -11,
  PCRE_ERROR_PARTIAL: -12,
  PCRE_ERROR_BADPARTIAL: -13,
  PCRE_ERROR_INTERNAL: -14,
  PCRE_ERROR_BADCOUNT: -15,
  PCRE_ERROR_RECURSIONLIMIT: -21,
  PCRE_ERROR_BADNEWLINE: -23,
  PCRE_ERROR_BADOFFSET: -24,
  PCRE_ERROR_SHORTUTF8: -25,
  PCRE_ERROR_RECURSELOOP: -26,
  PCRE_ERROR_BADMODE: -28,
  PCRE_ERROR_BADENDIANNESS: -29,
  PCRE_ERROR_BADLENGTH: -32,

  PCRE2_ERROR_BADDATA: -29,
  PCRE2_ERROR_MIXEDTABLES: -30,
  PCRE2_ERROR_BADMAGIC: -31,
  PCRE2_ERROR_BADMODE: -32,
  PCRE2_ERROR_BADOFFSET: -33,
  PCRE2_ERROR_BADOPTION: -34,
  PCRE2_ERROR_BADREPLACEMENT: -35,
  PCRE2_ERROR_BADUTFOFFSET: -36,
  PCRE2_ERROR_CALLOUT: -37,
  PCRE2_ERROR_DFA_BADRESTART: -38,
  PCRE2_ERROR_DFA_RECURSE: -39,
  PCRE2_ERROR_DFA_UCOND: -40,
  PCRE2_ERROR_DFA_UFUNC: -41,
  PCRE2_ERROR_DFA_UITEM: -42,
  PCRE2_ERROR_DFA_WSSIZE: -43,
  PCRE2_ERROR_INTERNAL: -44,
  PCRE2_ERROR_JIT_BADOPTION: -45,
  PCRE2_ERROR_JIT_STACKLIMIT: -46,
  PCRE2_ERROR_MATCHLIMIT: -47,
  PCRE2_ERROR_NOMEMORY: -48,
  PCRE2_ERROR_NOSUBSTRING: -49,
  PCRE2_ERROR_NOUNIQUESUBSTRING: -50,
  PCRE2_ERROR_NULL: -51,
  PCRE2_ERROR_RECURSELOOP: -52,
  PCRE2_ERROR_DEPTHLIMIT: -53,
  PCRE2_ERROR_RECURSIONLIMIT: -53,
  PCRE2_ERROR_UNAVAILABLE: -54,
  PCRE2_ERROR_UNSET: -55,
  PCRE2_ERROR_BADOFFSETLIMIT: -56,
  PCRE2_ERROR_BADREPESCAPE: -57,
  PCRE2_ERROR_REPMISSINGBRACE: -58,
  PCRE2_ERROR_BADSUBSTITUTION: -59,
  PCRE2_ERROR_BADSUBSPATTERN: -60,
  PCRE2_ERROR_TOOMANYREPLACE: -61,
  PCRE2_ERROR_BADSERIALIZEDDATA: -62,
  PCRE2_ERROR_HEAPLIMIT: -63,
  PCRE2_ERROR_CONVERT_SYNTAX: -64,
  PCRE2_ERROR_INTERNAL_DUPMATCH: -65,
  PCRE2_ERROR_DFA_UINVALID_UTF: -66,
  /** The text after all replacements would be longer than it can be. */
  PCRE2_ERROR_TOOLARGEREPLACE: -70,
} as const;
export type EngineErrorCode = (typeof EngineErrorCode)[keyof typeof EngineErrorCode];

const outOfMemoryErrors = new Set<EngineErrorValue>([
  EngineErrorCode.ENGINE_MEMORY_ERROR,
  EngineErrorCode.PCRE_ERROR_NOMEMORY,
  EngineErrorCode.PCRE2_ERROR_NOMEMORY,
  EngineErrorCode.PCRE2_ERROR_HEAPLIMIT,
  EngineErrorCode.PCRE2_ERROR_TOOLARGEREPLACE,
  "Out of memory",
  "compile failed: std::bad_alloc",
  "subject creation failed: std::bad_alloc",
  "match failed: std::bad_alloc",
  "replacement failed: std::bad_alloc",
]);

// The managed platforms send the name of the exception, with or without a text after it.
const outOfMemoryException =
  /^(?:(?:System\.)?OutOfMemoryException|(?:java\.lang\.)?OutOfMemoryError)(?!\w)/;

const regexTooLarge = /^regular expression is too large(?: - offset: \d+)?$/;

/** The engine ran out of memory, in whatever words it says so. */
export function isOutOfMemoryError(error: EngineErrorValue): boolean {
  return (
    outOfMemoryErrors.has(error) || (typeof error === "string" && outOfMemoryException.test(error))
  );
}

/** The compiled pattern exceeds what the engine can hold. */
export function isRegexTooLargeError(error: EngineErrorValue): boolean {
  return typeof error === "string" && regexTooLarge.test(error);
}
