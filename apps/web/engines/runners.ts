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
import type { EngineErrorValue, WorkerRunOptions, WorkerRunOutcome } from "@sievelab/worker-client";
import { FlavorWorkerClient, takeLoadedClient } from "./flavor-worker-client.ts";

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
  const client = new FlavorWorkerClient(takeLoadedClient);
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
