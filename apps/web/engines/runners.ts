import type { EngineErrorValue, WorkerRunOptions } from "@sievelab/worker-client";
import type { EngineErrorCode } from "./engine-errors.ts";
import type { MatchGroup } from "./packed-match-result.ts";
import type {
  MatchPayload,
  MatchWorkerOptions,
  MatchWorkerResult,
  SubstPayload,
  SubstWorkerOptions,
  SubstWorkerResult,
} from "./worker-messages.ts";

/** Events that the execution trace holds at most, unless a run asks for fewer. */
export const DEFAULT_DEBUG_EVENT_LIMIT = 10_000;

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
