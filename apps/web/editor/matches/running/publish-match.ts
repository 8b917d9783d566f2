import {
  type MatchRunState,
  markMatchRunRunning,
  resetMatchRunState,
  setMatchRunState,
} from "../../../page/index.ts";
import type { MatchRun } from "./match-run.ts";
import type { TestStringMatch, TestStringRun } from "./test-string-match.ts";

/** How long after the last change the rest of the page hears of a result, in milliseconds. */
const PUBLICATION_DELAY = 500;

/** What the page is told of a match; null while its run is awaited. */
function toMatchRunState(match: TestStringMatch): MatchRunState | null {
  const { status } = match;
  return status === "queued" || status === "running" ? null : { ...match, status };
}

/** Whether there was something to run, which takes its time even if that has passed. */
function hasRun({ regexData, match }: TestStringRun): boolean {
  return match.status !== "idle" && !regexData.patternError;
}

/**
 * Tells the page how the selected test string stands, until the answered function is called: at once
 * that it runs, and what was found once typing pauses. Another test string is told of at once.
 */
export function publishMatch({ selected }: MatchRun): () => void {
  let last: { key: string; isAwaited: boolean; changedAt: number } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const publish = () => {
    const run = selected.get();
    clearTimeout(timer);
    if (!run) return;
    const state = toMatchRunState(run.match);
    const isOther = last?.key !== run.testStringKey;
    const now = performance.now();
    const changedAt = state && last?.isAwaited ? last.changedAt : now;
    last = { key: run.testStringKey, isAwaited: !state, changedAt };
    if (state && isOther) {
      setMatchRunState(state);
      return;
    }
    if (isOther) resetMatchRunState();
    if (hasRun(run)) markMatchRunRunning();
    if (state) timer = setTimeout(setMatchRunState, changedAt + PUBLICATION_DELAY - now, state);
  };

  const unsubscribe = selected.subscribe(publish);
  return () => {
    unsubscribe();
    clearTimeout(timer);
    resetMatchRunState();
  };
}
