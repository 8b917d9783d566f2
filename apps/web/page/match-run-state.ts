import type { EngineErrorValue } from "@sievelab/worker-client";
import type { MatchGroup } from "../engines/index.ts";
import { createPageValue, usePageValue } from "./page-value.ts";

/** The matches of a finished run, decoded when somebody asks for them. */
export interface MatchResultView {
  readonly matchCount: number;
  /** The groups of a match by the match's index. */
  getMatch(index: number): readonly MatchGroup[];
  getMatchResult(): readonly (readonly MatchGroup[])[];
}

/** How the run over the selected test string stands, for every panel that shows it. */
export interface MatchRunState {
  status: "idle" | "running" | "success" | "error";
  /** While running, the result of the run before. No match is a result too. */
  result: MatchResultView | null;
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
