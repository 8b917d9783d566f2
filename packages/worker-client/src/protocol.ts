/** Page to worker: carries out one piece of work. A worker answers it exactly once, under the same id. */
export interface WorkerRunRequest<Payload, Options> {
  type: "run";
  requestId: number;
  options: Options;
  payload: Payload;
  /** Where the worker leaves its result too, for a page that stands still for it. */
  resultMemory?: SharedArrayBuffer;
}

/** What ended a worker's usefulness: loading it ("init") or a request ("run"). */
export type WorkerPhase = "init" | "run";

/** The engine's own message, or a code that the engine's callers know. */
export type EngineErrorValue = string | number;

/** Worker to page. */
export type WorkerReply<Result> =
  | { type: "ready" }
  | { type: "success"; requestId: number; payload: Result }
  | { type: "engine-error"; requestId: number; error: EngineErrorValue }
  | { type: "fatal-error"; phase: WorkerPhase; error: string; requestId?: number };

/** How one run is carried out; `workerOptions` reach the worker unread. */
export interface WorkerRunOptions<Options> {
  signal: AbortSignal;
  workerOptions: Options;
  /**
   * Counted from the moment the request is sent to a loaded worker; 2000 when absent, and at most that
   * once another run waits.
   */
  timeoutMs?: number;
  /** Called at that moment; until then the worker was loading, or busy with another request. */
  onStart?: () => void;
  /**
   * How long the page stands still for the result, in milliseconds. What comes in this time is there
   * before the next frame is drawn.
   */
  patienceMs?: number;
}

/** The one way in which a run ended. */
export type WorkerRunOutcome<Result> =
  | { status: "success"; data: Result }
  | { status: "aborted" }
  | { status: "engine-error"; error: EngineErrorValue }
  | { status: "fatal-error"; error: string; phase: WorkerPhase }
  | { status: "timeout" };
