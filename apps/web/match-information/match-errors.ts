import { t } from "@sievelab/translations";
import type { EngineErrorValue } from "@sievelab/worker-client";
import { EngineErrorCode, isOutOfMemoryError, isRegexTooLargeError } from "../engines/index.ts";

/** The engine itself counted its attempts and gave up. */
export function isBacktrackingLimit(error: EngineErrorValue): boolean {
  return (
    error === EngineErrorCode.PCRE2_ERROR_MATCHLIMIT ||
    error === EngineErrorCode.PCRE_ERROR_MATCHLIMIT
  );
}

/** Names an error in a word or two. */
export function getMatchErrorLabel(error: EngineErrorValue): string {
  if (isRegexTooLargeError(error)) return t("Pattern Too Large");
  if (isOutOfMemoryError(error)) return t("Out of Memory");
  if (error === EngineErrorCode.PATTERN_ERROR) return t("Pattern Error");
  if (error === EngineErrorCode.TIMEOUT_ERROR) return t("Timeout");
  return isBacktrackingLimit(error) ? t("Catastrophic Backtracking") : t("Engine Error");
}
