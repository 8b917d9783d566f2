/*
 * Runs a pattern over a text in the engine and answers packed tables of the matches; both handles
 * come from the caches of the engine's state, so they are not freed here.
 */
import { EngineError } from "@sievelab/worker-client";
import type { MatchFindings, MatchPayload, MatchWorkerOptions } from "../engine.ts";
import { readMatchTables } from "../shared/match-getters.ts";
import type { PosixEngine } from "./posix-engine.ts";

export function findMatches(
  { module, compilePattern, createSubject, describeFailure }: PosixEngine,
  { regex, flags, testString }: MatchPayload,
  { flavor }: MatchWorkerOptions,
): MatchFindings {
  const pattern = compilePattern(regex, flags, flavor);
  const subject = createSubject(testString);
  const result = module.ERegex_MatchAll(pattern, subject, flags.includes("g") ? 1 : 0);
  if (result < 0) throw new EngineError(describeFailure(result, "Unknown POSIX runtime error"));
  // One more for the whole match, so `(é)(.)|(b)` gives four nulls, even when nothing matches.
  const groupCount = module.ERegex_GetCaptureGroupCount(pattern) + 1;
  return {
    packedMatchResult: {
      ...readMatchTables(module),
      groupNames: new Array<null>(groupCount).fill(null),
    },
  };
}
