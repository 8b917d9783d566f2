import type { RegexFlavor } from "@sievelab/regex-parser";
import {
  type EngineErrorValue,
  WorkerClient,
  type WorkerRunOptions,
  type WorkerRunOutcome,
} from "@sievelab/worker-client";
import { EngineErrorCode } from "./engine-errors.ts";
import { decodeMatchResult, type MatchGroup } from "./packed-match-result.ts";
import type {
  MatchPayload,
  MatchWorkerOptions,
  MatchWorkerResult,
  SubstPayload,
  SubstWorkerOptions,
  SubstWorkerResult,
} from "./worker-messages.ts";

type WorkerPrograms = Record<RegexFlavor, () => Worker>;

// The bundler finds a worker only by this whole expression, so nothing can be factored out of it.
const findPosixMatches = () =>
  new Worker(new URL("./posix/match-worker.ts", import.meta.url), { type: "module" });

const replacePosixMatches = () =>
  new Worker(new URL("./posix/subst-worker.ts", import.meta.url), { type: "module" });

const matchWorkers: WorkerPrograms = {
  pcre2: () => new Worker(new URL("./pcre2/match-worker.ts", import.meta.url), { type: "module" }),
  pcre: () => new Worker(new URL("./pcre/match-worker.ts", import.meta.url), { type: "module" }),
  python: () =>
    new Worker(new URL("./python/match-worker.ts", import.meta.url), { type: "module" }),
  javascript: () =>
    new Worker(new URL("./javascript/match-worker.ts", import.meta.url), { type: "module" }),
  golang: () =>
    new Worker(new URL("./golang/match-worker.ts", import.meta.url), { type: "module" }),
  java: () => new Worker(new URL("./java/match-worker.ts", import.meta.url), { type: "module" }),
  dotnet: () =>
    new Worker(new URL("./dotnet/match-worker.ts", import.meta.url), { type: "module" }),
  rust: () => new Worker(new URL("./rust/match-worker.ts", import.meta.url), { type: "module" }),
  posix_ere: findPosixMatches,
  posix_bre: findPosixMatches,
};

const spliceReplacements = () =>
  new Worker(new URL("./generic/subst-worker.ts", import.meta.url), { type: "module" });

const substWorkers: WorkerPrograms = {
  pcre2: () => new Worker(new URL("./pcre2/subst-worker.ts", import.meta.url), { type: "module" }),
  pcre: spliceReplacements,
  python: () =>
    new Worker(new URL("./python/subst-worker.ts", import.meta.url), { type: "module" }),
  golang: spliceReplacements,
  javascript: () =>
    new Worker(new URL("./javascript/subst-worker.ts", import.meta.url), { type: "module" }),
  java: () => new Worker(new URL("./java/subst-worker.ts", import.meta.url), { type: "module" }),
  dotnet: () =>
    new Worker(new URL("./dotnet/subst-worker.ts", import.meta.url), { type: "module" }),
  rust: () => new Worker(new URL("./rust/subst-worker.ts", import.meta.url), { type: "module" }),
  posix_ere: replacePosixMatches,
  posix_bre: replacePosixMatches,
};

/** What callers learn of a run. */
export type EngineRunResult<Data> =
  | { status: "success"; data: Data }
  | { status: "aborted" }
  | { status: "error"; errorType: "engine"; error: EngineErrorValue }
  | {
      status: "error";
      errorType: "fatal";
      error: typeof EngineErrorCode.FAILED_TO_INITIALIZE_ENGINE;
    }
  | { status: "error"; errorType: "timeout"; error: typeof EngineErrorCode.TIMEOUT_ERROR };

export interface MatchRunData extends MatchWorkerResult {
  /** The groups of each match, decoded when first read. */
  readonly matchResult: MatchGroup[][];
}

/** Finds matches, in one worker at a time. */
export interface MatchRunner {
  runMatch(
    payload: MatchPayload,
    options: WorkerRunOptions<MatchWorkerOptions>,
  ): Promise<EngineRunResult<MatchRunData>>;
  /** Ends the worker; runs in flight come back as aborted. */
  dispose(): void;
}

/** Substitutes or extracts, in one worker at a time. */
export interface SubstRunner {
  /** Rejects when a flavour that cannot replace by itself comes without `precomputedReplacements`. */
  runSubst(
    payload: SubstPayload,
    options: WorkerRunOptions<SubstWorkerOptions>,
  ): Promise<EngineRunResult<SubstWorkerResult>>;
  /** Ends the worker; runs in flight come back as aborted. */
  dispose(): void;
}

export function createMatchRunner(): MatchRunner {
  const client = new FlavorWorkerClient<MatchPayload, MatchWorkerOptions, MatchWorkerResult>(
    matchWorkers,
  );
  return {
    async runMatch(payload, options) {
      const result = normalizeRunOutcome(await client.run(payload, options));
      if (result.status !== "success") return result;
      return { status: "success", data: withMatchResult(result.data, payload.testString) };
    },
    dispose: () => client.dispose(),
  };
}

export function createSubstRunner(): SubstRunner {
  const client = new FlavorWorkerClient<SubstPayload, SubstWorkerOptions, SubstWorkerResult>(
    substWorkers,
  );
  return {
    async runSubst(payload, options) {
      const { flavor } = options.workerOptions;
      if (isGenericSubstitutionFlavor(flavor) && !payload.precomputedReplacements) {
        throw new Error(`Missing generic substitution data for flavor '${flavor}'`);
      }
      return normalizeRunOutcome(await client.run(payload, options));
    },
    dispose: () => client.dispose(),
  };
}

/** Flavours whose engine cannot replace: the page expands each replacement, a worker splices them. */
export function isGenericSubstitutionFlavor(flavor: RegexFlavor): boolean {
  return substWorkers[flavor] === spliceReplacements;
}

/** Narrows the ways in which a run can end to those that callers tell apart. */
function normalizeRunOutcome<Data>(outcome: WorkerRunOutcome<Data>): EngineRunResult<Data> {
  switch (outcome.status) {
    case "success":
    case "aborted":
      return outcome;
    case "engine-error":
      return { status: "error", errorType: "engine", error: outcome.error };
    case "fatal-error":
      return {
        status: "error",
        errorType: "fatal",
        error: EngineErrorCode.FAILED_TO_INITIALIZE_ENGINE,
      };
    case "timeout":
      return { status: "error", errorType: "timeout", error: EngineErrorCode.TIMEOUT_ERROR };
  }
}

/** A worker client for the flavour of the latest request; another flavour ends the worker before. */
class FlavorWorkerClient<Payload, Options extends { flavor: RegexFlavor }, Result> {
  readonly #programs: WorkerPrograms;
  #current: { flavor: RegexFlavor; client: WorkerClient<Payload, Options, Result> } | undefined;

  constructor(programs: WorkerPrograms) {
    this.#programs = programs;
  }

  run(payload: Payload, options: WorkerRunOptions<Options>): Promise<WorkerRunOutcome<Result>> {
    const { flavor } = options.workerOptions;
    if (this.#current?.flavor !== flavor) {
      this.dispose();
      this.#current = { flavor, client: new WorkerClient(() => this.#createWorker(flavor)) };
    }
    return this.#current.client.run(payload, options);
  }

  dispose(): void {
    this.#current?.client.dispose();
    this.#current = undefined;
  }

  #createWorker(flavor: RegexFlavor): Worker {
    const create = this.#programs[flavor];
    if (!create) throw new Error(`No worker file exists for flavor '${flavor}'`);
    return create();
  }
}

function withMatchResult(data: MatchWorkerResult, testString: string): MatchRunData {
  let matchResult: MatchGroup[][] | undefined;
  return {
    ...data,
    get matchResult() {
      matchResult ??= decodeMatchResult(data.packedMatchResult, testString);
      return matchResult;
    },
  };
}
