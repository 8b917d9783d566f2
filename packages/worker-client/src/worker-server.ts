import { getErrorMessage } from "./error-message.ts";
import type { EngineErrorValue, WorkerPhase, WorkerReply, WorkerRunRequest } from "./protocol.ts";
import { shareResult } from "./shared-result.ts";

// A page hears of uncaught errors in its workers, but not of rejections that nothing handles.
// Pages load this module too, through the package's index; the scope is a worker's only there.
if ("WorkerGlobalScope" in globalThis) {
  self.addEventListener("unhandledrejection", (event) => {
    event.preventDefault();
    throw event.reason;
  });
}

/** The result of a run, with the buffers that are handed over instead of copied. */
export interface RunAnswer<Result> {
  payload: Result;
  transfer?: Transferable[];
}

/** Thrown by a run to answer with a code or text of the engine; not logged, since it is no surprise. */
export class EngineError extends Error {
  readonly value: EngineErrorValue;

  constructor(value: EngineErrorValue) {
    super(String(value));
    this.value = value;
  }
}

/**
 * Answers every request with what `run` returns or throws, then tells the page that the worker is
 * ready. Call it once the engine is loaded. `describeError` turns an unexpected error into the
 * answer; such errors are logged too.
 */
export function serveRuns<Payload, Options, Result>(
  run: (payload: Payload, options: Options) => RunAnswer<Result> | Promise<RunAnswer<Result>>,
  describeError: (error: unknown) => EngineErrorValue = (error) => getErrorMessage(error),
): void {
  self.addEventListener(
    "message",
    async (event: MessageEvent<WorkerRunRequest<Payload, Options>>) => {
      if (event.data.type !== "run") return;
      const { requestId, payload, options, resultMemory } = event.data;
      try {
        const answer = await run(payload, options);
        if (resultMemory) shareResult(resultMemory, requestId, answer.payload);
        postSuccess(requestId, answer.payload, answer.transfer);
      } catch (error) {
        if (error instanceof EngineError) {
          postEngineError(requestId, error.value);
        } else {
          console.error(error);
          postEngineError(requestId, describeError(error));
        }
      }
    },
  );
  postReady();
}

/** Tells the page that the engine is loaded and requests may come. */
export function postReady(): void {
  post({ type: "ready" });
}

/** Answers a request with its result. The buffers in `transfer` are gone from the worker afterwards. */
export function postSuccess<Result>(
  requestId: number,
  payload: Result,
  transfer: Transferable[] = [],
): void {
  post({ type: "success", requestId, payload }, transfer);
}

/** Answers a request that the engine rejected or could not finish. */
export function postEngineError(requestId: number, error: EngineErrorValue): void {
  post({ type: "engine-error", requestId, error });
}

/** Tells the page that this worker cannot go on; the page ends it. */
export function postFatalError(phase: WorkerPhase, error: string, requestId?: number): void {
  post({ type: "fatal-error", phase, error, requestId });
}

function post<Result>(reply: WorkerReply<Result>, transfer: Transferable[] = []): void {
  self.postMessage(reply, { transfer });
}
