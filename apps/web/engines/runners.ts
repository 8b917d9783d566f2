import {
  EngineErrorCode,
  type MatchPayload,
  MatchResult,
  type MatchWorkerOptions,
  type MatchWorkerResult,
  type SubstPayload,
  type SubstWorkerOptions,
  type SubstWorkerResult,
} from "@sievelab/engines";
import type { RegexFlavor } from "@sievelab/regex-parser";
import {
  type EngineErrorValue,
  WorkerClient,
  type WorkerRunOptions,
  type WorkerRunOutcome,
} from "@sievelab/worker-client";

// The bundler finds a worker only by this whole expression, so nothing can be factored out of it.
const startPosixWorker = () =>
  new Worker(new URL("../../../engines/posix/worker.ts", import.meta.url), { type: "module" });

const workers: Record<RegexFlavor, () => Worker> = {
  pcre2: () =>
    new Worker(new URL("../../../engines/pcre2/worker.ts", import.meta.url), { type: "module" }),
  pcre: () =>
    new Worker(new URL("../../../engines/pcre/worker.ts", import.meta.url), { type: "module" }),
  javascript: () =>
    new Worker(new URL("../../../engines/javascript/worker.ts", import.meta.url), {
      type: "module",
    }),
  python: () =>
    new Worker(new URL("../../../engines/python/worker.ts", import.meta.url), { type: "module" }),
  golang: () =>
    new Worker(new URL("../../../engines/re2/worker.ts", import.meta.url), { type: "module" }),
  java: () =>
    new Worker(new URL("../../../engines/java/worker.ts", import.meta.url), { type: "module" }),
  dotnet: () =>
    new Worker(new URL("../../../engines/dotnet/worker.ts", import.meta.url), { type: "module" }),
  rust: () =>
    new Worker(new URL("../../../engines/rust/worker.ts", import.meta.url), { type: "module" }),
  posix_ere: startPosixWorker,
  posix_bre: startPosixWorker,
};

export interface MatchRunData extends Omit<MatchWorkerResult, "packedMatchResult"> {
  result: MatchResult;
}

/** Finds matches, in one worker at a time. */
export interface MatchRunner {
  runMatch(
    payload: MatchPayload,
    options: WorkerRunOptions<MatchWorkerOptions>,
  ): Promise<WorkerRunOutcome<MatchRunData>>;
  /** Ends the worker; runs in flight come back as aborted. */
  dispose(): void;
}

/** Substitutes or extracts, in one worker at a time. */
export interface SubstRunner {
  runSubst(
    payload: SubstPayload,
    options: WorkerRunOptions<SubstWorkerOptions>,
  ): Promise<WorkerRunOutcome<SubstWorkerResult>>;
  /** Ends the worker; runs in flight come back as aborted. */
  dispose(): void;
}

export function createMatchRunner(): MatchRunner {
  const client = new FlavorWorkerClient<MatchPayload, MatchWorkerOptions, MatchWorkerResult>();
  return {
    async runMatch(payload, options) {
      const outcome = await client.run(payload, options);
      if (outcome.status !== "success") return outcome;
      const { packedMatchResult, ...data } = outcome.data;
      const result = new MatchResult(packedMatchResult, payload.testString);
      return { status: "success", data: { ...data, result } };
    },
    dispose: () => client.dispose(),
  };
}

export function createSubstRunner(): SubstRunner {
  const client = new FlavorWorkerClient<SubstPayload, SubstWorkerOptions, SubstWorkerResult>();
  return {
    runSubst: (payload, options) => client.run(payload, options),
    dispose: () => client.dispose(),
  };
}

/** A run without a result, though nobody gave it up. */
export type FailedRun = Exclude<WorkerRunOutcome<unknown>, { status: "success" | "aborted" }>;

/** What to tell the user of a failed run, as `getEngineErrorMessage` reads it. */
export function getRunError(run: FailedRun): EngineErrorValue {
  switch (run.status) {
    case "engine-error":
      return run.error;
    case "fatal-error":
      return EngineErrorCode.FAILED_TO_INITIALIZE_ENGINE;
    case "timeout":
      return EngineErrorCode.TIMEOUT_ERROR;
  }
}

/** A worker client for the flavour of the latest request; another flavour ends the worker before. */
class FlavorWorkerClient<Payload, Options extends { flavor: RegexFlavor }, Result> {
  #current: { flavor: RegexFlavor; client: WorkerClient<Payload, Options, Result> } | undefined;

  run(payload: Payload, options: WorkerRunOptions<Options>): Promise<WorkerRunOutcome<Result>> {
    const { flavor } = options.workerOptions;
    if (this.#current?.flavor !== flavor) {
      this.dispose();
      this.#current = { flavor, client: new WorkerClient(() => workers[flavor]()) };
    }
    return this.#current.client.run(payload, options);
  }

  dispose(): void {
    this.#current?.client.dispose();
    this.#current = undefined;
  }
}
