import { EngineError } from "@sievelab/worker-client";
import { isRegexTooLargeError } from "../engine-error-codes.ts";

/**
 * Compiles a pattern so that its steps can be counted, if that is wanted. The library then calls out at
 * every item, which alone can make a long pattern too large: such a one runs without a count.
 */
export function compileForSteps<Pattern>(
  wantsSteps: boolean,
  compile: (countsSteps: boolean) => Pattern,
): { pattern: Pattern; countsSteps: boolean } {
  try {
    return { pattern: compile(wantsSteps), countsSteps: wantsSteps };
  } catch (error) {
    const isTooLarge = error instanceof EngineError && isRegexTooLargeError(error.value);
    if (!wantsSteps || !isTooLarge) throw error;
    return { pattern: compile(false), countsSteps: false };
  }
}
