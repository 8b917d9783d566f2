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

type MatchClient = FlavorWorkerClient<MatchPayload, MatchWorkerOptions, MatchWorkerResult>;
type SubstClient = FlavorWorkerClient<SubstPayload, SubstWorkerOptions, SubstWorkerResult>;

export function createMatchRunner(
  client: MatchClient = new FlavorWorkerClient(takeLoadedClient),
): MatchRunner {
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

export function createSubstRunner(client: SubstClient = new FlavorWorkerClient()): SubstRunner {
  return {
    runSubst: (payload, options) => client.run(payload, options),
    dispose: () => client.dispose(),
  };
}

/** Does both in one worker, for those who ask for one after the other. */
export function createEngineRunner(): MatchRunner & SubstRunner {
  // The workers answer either kind of request, each with its own kind of result.
  const client: unknown = new FlavorWorkerClient();
  return {
    ...createMatchRunner(client as MatchClient),
    ...createSubstRunner(client as SubstClient),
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
