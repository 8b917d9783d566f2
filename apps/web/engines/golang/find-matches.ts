/*
 * Runs one match request on the RE2 module. The pattern and the subject come first, since the
 * match call takes their handles; the match tables are read from the module after the call has
 * succeeded.
 */
import { EngineError } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-errors.ts";
import type { MatchFindings } from "../serve-engine.ts";
import { readMatchTables } from "../shared/match-getters.ts";
import type { MatchPayload } from "../worker-messages.ts";
import type { Re2Engine } from "./re2-engine.ts";

export function findMatches(
  { module, readLastError, compilePattern, createSubject }: Re2Engine,
  { regex, flags, testString }: MatchPayload,
): MatchFindings {
  const pattern = compilePattern(regex, flags);
  const subject = createSubject(testString);
  const result = module.RE2_MatchAll(pattern.regex, subject.handle, flags.includes("g") ? 1 : 0);
  // Tested ahead of the general case, so that this code reaches the caller as a number and not as
  // the text of the last error.
  if (result === EngineErrorCode.MATCH_RESULT_MEMORY_ERROR) throw new EngineError(result);
  if (result < 0) throw new EngineError(readLastError("Unknown runtime error"));
  return { packedMatchResult: { ...readMatchTables(module), groupNames: pattern.groupNames } };
}
