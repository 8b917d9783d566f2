/*
 * Turns an error value reported by a regex engine into the one sentence that the user reads. The
 * table lists each sentence with the codes that share it, and is turned around once, on loading,
 * into a map from code to sentence. A lookup first asks two predicates, then the map, and at last
 * falls back to the error's own text or number.
 */
import { EngineErrorCode, isOutOfMemoryError, isRegexTooLargeError } from "@sievelab/engines";
import { type TextKey, t } from "@sievelab/translations";
import type { EngineErrorValue } from "@sievelab/worker-client";

/**
 * The sentences are translation keys, not finished text. PCRE2 and PCRE have separate codes for
 * the same failure, so a row may hold both. A code belongs in one row only: the map built from
 * this keeps the last entry for a key.
 */
const messages: [TextKey, EngineErrorCode[]][] = [
  ["Unable to initialize the regex engine.", [EngineErrorCode.FAILED_TO_INITIALIZE_ENGINE]],
  ["The regular expression contains one or more errors.", [EngineErrorCode.PATTERN_ERROR]],
  [
    "The expression took too long to finish and was terminated. This may indicate catastrophic backtracking.",
    [EngineErrorCode.TIMEOUT_ERROR],
  ],
  [
    "The match result does not fit in the available memory.",
    [EngineErrorCode.MATCH_RESULT_MEMORY_ERROR],
  ],
  [
    "Catastrophic backtracking was detected and execution of the expression was halted.",
    [EngineErrorCode.PCRE2_ERROR_MATCHLIMIT, EngineErrorCode.PCRE_ERROR_MATCHLIMIT],
  ],
  [
    "Execution was halted because the offset does not point to the beginning of a valid UTF-16 character.",
    [EngineErrorCode.PCRE2_ERROR_BADUTFOFFSET, EngineErrorCode.PCRE_ERROR_BADUTF8_OFFSET],
  ],
  [
    "Execution was halted because the expression contains a recursive loop. This means the whole pattern or a subpattern was called recursively for a second time at the same position in the test string.",
    [EngineErrorCode.PCRE2_ERROR_RECURSELOOP, EngineErrorCode.PCRE_ERROR_RECURSELOOP],
  ],
  [
    "The internal recursion limit was reached.",
    [EngineErrorCode.PCRE2_ERROR_DEPTHLIMIT, EngineErrorCode.PCRE_ERROR_RECURSIONLIMIT],
  ],
  [
    "Execution stopped because the expression exceeded its internal state limit. This safeguard prevents excessive backtracking from running indefinitely. Refactor overlapping alternatives or nested repetitions to make each match path less ambiguous.",
    [EngineErrorCode.POSIX_ERROR_COMPLEXITY],
  ],
  [
    "The Java regex engine reached the maximum call stack size. Its recursive implementation is severely limited by the available stack. This usually indicates that the expression is not optimized for Java and may fail similarly in Java code.",
    [EngineErrorCode.JAVA_STACK_ERROR],
  ],
  ["The regex engine reported an unknown error.", [EngineErrorCode.UNKNOWN_ERROR]],
];

/**
 * The row for PCRE2_ERROR_MATCHLIMIT and PCRE_ERROR_MATCHLIMIT becomes two entries with the same
 * sentence. The values stay untranslated here; t runs on each request for a message.
 */
const messageByCode = new Map<EngineErrorValue, TextKey>(
  messages.flatMap(([message, codes]) => codes.map((code) => [code, message] as const)),
);

/** The sentence that the user reads; an engine's own text stays as it is. */
export function getEngineErrorMessage(error: EngineErrorValue): string {
  // Both predicates come before the map, so their advice wins even over a code that has a row.
  if (isRegexTooLargeError(error)) {
    return t(
      "The compiled expression is too large for the regex engine. Simplify the expression or reduce repetition counts.",
    );
  }
  if (isOutOfMemoryError(error)) {
    return t(
      "The regex engine ran out of memory. Simplify the expression or use a smaller test string.",
    );
  }
  const message = messageByCode.get(error);
  if (message !== undefined) return t(message);
  // Without a row, text passes through untranslated, while a number takes the place of {1}.
  return typeof error === "string" ? error : t("The regex engine reported error code {1}.", error);
}
