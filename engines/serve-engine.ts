import {
  type EngineErrorValue,
  getErrorMessage,
  type RunAnswer,
  serveRuns,
} from "@sievelab/worker-client";
import { getColumnBuffers } from "./debug-trace.ts";
import type {
  Engine,
  MatchPayload,
  MatchWorkerOptions,
  MatchWorkerResult,
  SubstPayload,
  SubstWorkerOptions,
  SubstWorkerResult,
} from "./engine.ts";
import { EngineErrorCode } from "./engine-error-codes.ts";
import { getTransferBuffers } from "./packed-match-result.ts";

/** How the host says that a result is too large, and what that means here. */
const tooLarge: [RegExp, EngineErrorValue][] = [
  [
    /^(Invalid (typed )?array length|Array buffer allocation failed)/,
    EngineErrorCode.MATCH_RESULT_MEMORY_ERROR,
  ],
  [/^Invalid string length/, EngineErrorCode.ENGINE_MEMORY_ERROR],
];

/** The answer for an error that is no `EngineError`. */
export function describeEngineError(error: unknown): EngineErrorValue {
  const message = error instanceof RangeError ? error.message : "";
  return (
    tooLarge.find(([text]) => text.test(message))?.[1] ??
    getErrorMessage(error, EngineErrorCode.UNKNOWN_ERROR)
  );
}

const firstPattern = { regex: "([a-z]+)-?", flags: "g", testString: "a-b c", delimiter: "#" };
/** Only the POSIX engine runs by the flavour, and every flavour reads the replacement alike. */
const firstOptions = { flavor: "posix_ere", isDebugging: false, calculateSteps: true } as const;

/*
 * The host compiles much of an engine only when it first runs, which would count as the time of somebody's
 * pattern. So each kind of run happens once before.
 */

const warmUpMatching = (engine: Engine) => engine.match(firstPattern, firstOptions);

const warmUpReplacing = (engine: Engine) =>
  engine.substitute({ ...firstPattern, substString: "x" }, firstOptions);

/** Gets an engine ready for runs of both kinds. */
export function warmUp(engine: Engine): void {
  warmUpMatching(engine);
  warmUpReplacing(engine);
}

/** Makes this worker run an engine for a page: a payload with a replacement asks for a substitution. */
export function serveEngine(engine: Engine): void {
  warmUpMatching(engine);
  let hasReplaced = false;
  serveRuns(
    (
      payload: MatchPayload | SubstPayload,
      options: MatchWorkerOptions & SubstWorkerOptions,
    ): RunAnswer<MatchWorkerResult | SubstWorkerResult> => {
      if (!("substString" in payload)) return runMatch(engine, payload, options);
      // Not while matches wait for the engine: some replace by way of the parser.
      if (!hasReplaced) warmUpReplacing(engine);
      hasReplaced = true;
      return runSubstitution(engine, payload, options);
    },
    describeEngineError,
  );
}

function runMatch(
  engine: Engine,
  payload: MatchPayload,
  options: MatchWorkerOptions,
): RunAnswer<MatchWorkerResult> {
  const startTime = performance.now();
  const findings = engine.match(payload, options);
  const time = performance.now() - startTime;
  const result: MatchWorkerResult = { time, debugTrace: null, steps: null, ...findings };
  const { packedMatchResult, debugTrace: trace } = result;
  const traceBuffers = trace ? getColumnBuffers(trace, trace.events, trace.paths) : [];
  return { payload: result, transfer: [...getTransferBuffers(packedMatchResult), ...traceBuffers] };
}

function runSubstitution(
  engine: Engine,
  payload: SubstPayload,
  options: SubstWorkerOptions,
): RunAnswer<SubstWorkerResult> {
  const startTime = performance.now();
  const substitution = engine.substitute(payload, options);
  const time = performance.now() - startTime;
  return { payload: { ...substitution, time } };
}
