import type { EngineErrorValue } from "@sievelab/worker-client";
import type { MatchResult } from "../engines/index.ts";
import { createPageValue, usePageValue } from "./page-value.ts";

/** How the run over the selected test string stands, for every panel that shows it. */
export interface MatchRunState {
  status: "idle" | "running" | "success" | "error";
  /** While running, the result of the run before. No match is a result too. */
  result: MatchResult | null;
  error: EngineErrorValue | null;
  steps: number | null;
  /** In milliseconds. */
  time: number | null;
}

const idle: MatchRunState = { status: "idle", result: null, error: null, steps: null, time: null };

const matchRunState = createPageValue(idle);

export const setMatchRunState = matchRunState.set;

/** How the run stands, live. */
export function useMatchRunState(): MatchRunState {
  return usePageValue(matchRunState);
}

/** Forgets the run, when there is nothing to run any more. */
export function resetMatchRunState(): void {
  matchRunState.set(idle);
}

/** Begins another run; the last result stays in view until it ends. */
export function markMatchRunRunning(): void {
  const { status, result } = matchRunState.get();
  if (status !== "running") matchRunState.set({ ...idle, status: "running", result });
}
