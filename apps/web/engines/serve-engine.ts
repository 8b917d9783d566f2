import { type EngineErrorValue, getErrorMessage, serveRuns } from "@sievelab/worker-client";
import { EngineErrorCode } from "./engine-errors.ts";
import { getTransferBuffers } from "./packed-match-result.ts";
import type {
  MatchPayload,
  MatchWorkerOptions,
  MatchWorkerResult,
  SubstPayload,
  SubstWorkerOptions,
  SubstWorkerResult,
} from "./worker-messages.ts";

/** What a match worker finds; only PCRE2 traces. Without a time of its own the whole run counts. */
export type MatchFindings = Pick<MatchWorkerResult, "packedMatchResult"> &
  Partial<Pick<MatchWorkerResult, "debugTrace" | "steps" | "time">>;

/** How the host says that a result is too large, and what that means here. */
const tooLarge: [RegExp, EngineErrorValue][] = [
  [
    /^(Invalid (typed )?array length|Array buffer allocation failed)/,
    EngineErrorCode.MATCH_RESULT_MEMORY_ERROR,
  ],
  [/^Invalid string length/, EngineErrorCode.ENGINE_MEMORY_ERROR],
];

function explainTooLarge(describeError: (error: unknown) => EngineErrorValue) {
  return (error: unknown) => {
    const message = error instanceof RangeError ? error.message : "";
    return tooLarge.find(([text]) => text.test(message))?.[1] ?? describeError(error);
  };
}

/**
 * Makes this worker a match worker, once its engine is loaded. `findMatches` throws an `EngineError`
 * to answer with a code; `describeError` turns any other error into the answer.
 */
export function serveMatches(
  findMatches: (payload: MatchPayload, options: MatchWorkerOptions) => MatchFindings,
  describeError: (error: unknown) => EngineErrorValue = getErrorMessage,
): void {
  serveRuns((payload: MatchPayload, options: MatchWorkerOptions) => {
    const startTime = performance.now();
    const findings = findMatches(payload, options);
    const time = performance.now() - startTime;
    const result: MatchWorkerResult = { time, debugTrace: null, steps: null, ...findings };
    return { payload: result, transfer: getTransferBuffers(findings.packedMatchResult) };
  }, explainTooLarge(describeError));
}

/** Makes this worker a substitution worker; the rest is as in `serveMatches`. */
export function serveSubstitutions(
  substitute: (
    payload: SubstPayload,
    options: SubstWorkerOptions,
  ) => Omit<SubstWorkerResult, "time">,
  describeError: (error: unknown) => EngineErrorValue = getErrorMessage,
): void {
  serveRuns((payload: SubstPayload, options: SubstWorkerOptions) => {
    const startTime = performance.now();
    const { result, replacements } = substitute(payload, options);
    const time = performance.now() - startTime;
    return { payload: { result, replacements, time } satisfies SubstWorkerResult };
  }, explainTooLarge(describeError));
}
