import { getErrorMessage } from "./error-message.ts";
import type {
  WorkerPhase,
  WorkerReply,
  WorkerRunOptions,
  WorkerRunOutcome,
  WorkerRunRequest,
} from "./protocol.ts";
import { awaitResult, createResultMemory } from "./shared-result.ts";

/** How long a worker may take to load, in milliseconds. */
export const LOAD_LIMIT_MS = 15_000;
const DEFAULT_RUN_LIMIT_MS = 2000;
/** For a run behind which another one waits, if its own limit is longer. */
const OVERTAKEN_RUN_LIMIT_MS = 2000;

/** What the client uses of a dedicated worker. */
export interface WorkerPort {
  onmessage: ((event: MessageEvent) => void) | null;
  onerror: ((event: ErrorEvent) => void) | null;
  postMessage(message: unknown): void;
  terminate(): void;
}

interface WorkerRequest<Payload, Options, Result> {
  message: WorkerRunRequest<Payload, Options>;
  options: WorkerRunOptions<Options>;
  /** When it was sent to the worker, in milliseconds of the page's clock. */
  postedAt: number | null;
  /** Gives the caller its outcome; only the first one counts. */
  settle(outcome: WorkerRunOutcome<Result>): void;
}

/**
 * Runs requests in one worker, which it creates when the first one starts and replaces after a
 * time-out or a failure. One request is active and at most one waits: a newer one takes its place.
 */
export class WorkerClient<Payload, Options, Result> {
  readonly #createWorker: () => WorkerPort;
  #worker: WorkerPort | undefined;
  #isWorkerReady = false;
  #resultMemory: SharedArrayBuffer | undefined;
  #active: WorkerRequest<Payload, Options, Result> | undefined;
  #pending: WorkerRequest<Payload, Options, Result> | undefined;
  #lastRequestId = 0;
  #loadTimer: ReturnType<typeof setTimeout> | undefined;
  #runTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(createWorker: () => WorkerPort) {
    this.#createWorker = createWorker;
  }

  /** Creates the worker before a request needs it. */
  load(): void {
    this.#worker ??= this.#loadWorker();
  }

  /** Never rejects: every way in which a run can end is an outcome. */
  run(payload: Payload, options: WorkerRunOptions<Options>): Promise<WorkerRunOutcome<Result>> {
    const { signal, workerOptions } = options;
    if (signal.aborted) return Promise.resolve({ status: "aborted" });

    return new Promise((resolve) => {
      const abort = () => this.#abort(request);
      const request: WorkerRequest<Payload, Options, Result> = {
        message: {
          type: "run",
          requestId: ++this.#lastRequestId,
          options: workerOptions,
          payload,
        },
        options,
        postedAt: null,
        settle(outcome) {
          signal.removeEventListener("abort", abort);
          resolve(outcome);
        },
      };
      signal.addEventListener("abort", abort, { once: true });
      this.#pending?.settle({ status: "aborted" });
      this.#pending = request;
      this.#startNext();
      this.#limitActive();
    });
  }

  /** Ends the worker and aborts every request. A later run starts a new worker. */
  dispose(): void {
    this.#active?.settle({ status: "aborted" });
    this.#active = undefined;
    this.#pending?.settle({ status: "aborted" });
    this.#pending = undefined;
    this.#endWorker();
  }

  #startNext(): void {
    if (this.#active || !this.#pending) return;
    const request = this.#pending;
    this.#active = request;
    this.#pending = undefined;
    try {
      this.load();
    } catch (error) {
      this.#failToStart(error);
      return;
    }
    // Not at once, so that a request aborted in the same breath never occupies the worker.
    if (this.#isWorkerReady) queueMicrotask(() => this.#post(request));
  }

  #loadWorker(): WorkerPort {
    const worker = this.#createWorker();
    this.#resultMemory = createResultMemory();
    worker.onmessage = (event: MessageEvent<WorkerReply<Result>>) => this.#receive(event.data);
    worker.onerror = (event) => {
      event.preventDefault();
      this.#failWorker(
        event.message || "Unhandled worker error",
        this.#isWorkerReady ? "run" : "init",
      );
    };
    this.#loadTimer = setTimeout(
      () => this.#failWorker("Unable to load worker, bailed after 15 seconds", "init"),
      LOAD_LIMIT_MS,
    );
    return worker;
  }

  #post(request: WorkerRequest<Payload, Options, Result>): void {
    if (request !== this.#active || request.postedAt !== null) return;
    const { patienceMs = 0, onStart } = request.options;
    request.postedAt = performance.now();
    onStart?.();
    const resultMemory = patienceMs > 0 ? this.#resultMemory : undefined;
    try {
      this.#worker?.postMessage({ ...request.message, resultMemory });
    } catch (error) {
      this.#failToStart(error);
      return;
    }
    const data =
      resultMemory && awaitResult<Result>(resultMemory, request.message.requestId, patienceMs);
    if (data) this.#finishActive({ status: "success", data });
    else this.#limitActive();
  }

  /** Sets the timer that ends the run in the worker: sooner, once another run waits. */
  #limitActive(): void {
    if (!this.#active || this.#active.postedAt === null) return;
    const { postedAt, options } = this.#active;
    const ownLimit = options.timeoutMs ?? DEFAULT_RUN_LIMIT_MS;
    const limit = this.#pending ? Math.min(ownLimit, OVERTAKEN_RUN_LIMIT_MS) : ownLimit;
    clearTimeout(this.#runTimer);
    this.#runTimer = setTimeout(
      () => {
        // Nothing else stops an engine in the middle of a run.
        this.#endWorker();
        this.#finishActive({ status: "timeout" });
      },
      postedAt + limit - performance.now(),
    );
  }

  #receive(reply: WorkerReply<Result>): void {
    switch (reply.type) {
      case "ready":
        clearTimeout(this.#loadTimer);
        this.#isWorkerReady = true;
        if (this.#active) this.#post(this.#active);
        break;
      case "success":
        if (reply.requestId === this.#active?.message.requestId) {
          this.#finishActive({ status: "success", data: reply.payload });
        }
        break;
      case "engine-error":
        if (reply.requestId === this.#active?.message.requestId) {
          this.#finishActive({ status: "engine-error", error: reply.error });
        }
        break;
      case "fatal-error":
        this.#failWorker(reply.error, reply.phase);
        break;
    }
  }

  #abort(request: WorkerRequest<Payload, Options, Result>): void {
    request.settle({ status: "aborted" });
    if (request === this.#pending) {
      this.#pending = undefined;
    } else if (request === this.#active && request.postedAt === null) {
      this.#finishActive({ status: "aborted" });
    }
    // A posted request stays active under its time limit: the worker is busy with it until it
    // answers, and ending the worker would throw away its loaded engine.
  }

  /** The worker itself is not to blame, and is kept if there is one. */
  #failToStart(error: unknown): void {
    this.#finishActive({
      status: "fatal-error",
      error: getErrorMessage(error, "Failed to initialize worker"),
      phase: "init",
    });
  }

  #failWorker(error: string, phase: WorkerPhase): void {
    this.#endWorker();
    this.#finishActive({ status: "fatal-error", error, phase });
  }

  #finishActive(outcome: WorkerRunOutcome<Result>): void {
    clearTimeout(this.#runTimer);
    this.#active?.settle(outcome);
    this.#active = undefined;
    this.#startNext();
  }

  #endWorker(): void {
    clearTimeout(this.#loadTimer);
    clearTimeout(this.#runTimer);
    if (!this.#worker) return;
    // An error that is already on its way would otherwise be reported as the page's own.
    this.#worker.onerror = (event) => event.preventDefault();
    this.#worker.onmessage = null;
    this.#worker.terminate();
    this.#worker = undefined;
    this.#isWorkerReady = false;
  }
}
