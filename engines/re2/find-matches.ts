/*
 * Runs one RE2 search: pattern and text go through their one-entry caches, RE2_MatchAll searches,
 * and the match tables are then read out of the module.
 */
import { EngineError } from "@sievelab/worker-client";
import type { MatchFindings, MatchPayload } from "../engine.ts";
import { EngineErrorCode } from "../engine-error-codes.ts";
import { readMatchTables } from "../shared/match-getters.ts";
import type { Re2Engine } from "./re2-engine.ts";

export function findMatches(
  { module, readLastError, compilePattern, createSubject }: Re2Engine,
  { regex, flags, testString }: MatchPayload,
): MatchFindings {
  const pattern = compilePattern(regex, flags);
  const subject = createSubject(testString);
  const result = module.RE2_MatchAll(pattern.regex, subject.handle, flags.includes("g") ? 1 : 0);
  // Tested ahead of the general check, so that this result is thrown as its code and not as the
  // module's last text.
  if (result === EngineErrorCode.MATCH_RESULT_MEMORY_ERROR) throw new EngineError(result);
  if (result < 0) throw new EngineError(readLastError("Unknown runtime error"));
  return { packedMatchResult: { ...readMatchTables(module), groupNames: pattern.groupNames } };
}
