import { type EngineErrorValue, serveRuns } from "@sievelab/worker-client";
import { getTransferBuffers } from "./packed-match-result.ts";
import type {
  MatchPayload,
  MatchWorkerOptions,
  MatchWorkerResult,
  SubstPayload,
  SubstWorkerOptions,
  SubstWorkerResult,
} from "./worker-messages.ts";

/** What a match worker finds; only PCRE2 traces and counts steps. */
export type MatchFindings = Pick<MatchWorkerResult, "packedMatchResult"> &
  Partial<Pick<MatchWorkerResult, "debugTrace" | "steps">>;

/**
 * Makes this worker a match worker, once its engine is loaded. `findMatches` throws an `EngineError`
 * to answer with a code; `describeError` turns any other error into the answer.
 */
export function serveMatches(
  findMatches: (payload: MatchPayload, options: MatchWorkerOptions) => MatchFindings,
  describeError?: (error: unknown) => EngineErrorValue,
): void {
  serveRuns((payload: MatchPayload, options: MatchWorkerOptions) => {
    const startTime = performance.now();
    const { packedMatchResult, debugTrace = null, steps = null } = findMatches(payload, options);
    const time = performance.now() - startTime;
    const result: MatchWorkerResult = { packedMatchResult, time, debugTrace, steps };
    return { payload: result, transfer: getTransferBuffers(packedMatchResult) };
  }, describeError);
}

/** Makes this worker a substitution worker; the rest is as in `serveMatches`. */
export function serveSubstitutions(
  substitute: (
    payload: SubstPayload,
    options: SubstWorkerOptions,
  ) => Omit<SubstWorkerResult, "time">,
  describeError?: (error: unknown) => EngineErrorValue,
): void {
  serveRuns((payload: SubstPayload, options: SubstWorkerOptions) => {
    const startTime = performance.now();
    const { result, replacements } = substitute(payload, options);
    const time = performance.now() - startTime;
    return { payload: { result, replacements, time } satisfies SubstWorkerResult };
  }, describeError);
}
