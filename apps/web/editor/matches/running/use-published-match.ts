import { useEffect, useRef } from "react";
import {
  type MatchRunState,
  markMatchRunRunning,
  resetMatchRunState,
  setMatchRunState,
  useDebounced,
} from "../../../page/index.ts";
import type { TestStringMatch } from "./test-string-match.ts";

/** How long after the last change the rest of the page hears of a result, in milliseconds. */
const PUBLICATION_DELAY = 500;

/** What the page is told of a match; null while its run is awaited. */
function toMatchRunState(match: TestStringMatch): MatchRunState | null {
  const { status } = match;
  return status === "queued" || status === "running" ? null : { ...match, status };
}

/**
 * Tells the page how the selected test string stands: at once that it runs, and what was found once
 * typing pauses. Another test string is told of at once.
 */
export function usePublishedMatch(match: TestStringMatch, selectedKey: string): void {
  // What was typed is painted before the page tells that it runs.
  const markRunning = useDebounced(markMatchRunRunning, 0, "cancel");
  const last = useRef<{ key: string; isAwaited: boolean; changedAt: number }>(null);

  useEffect(() => {
    const state = toMatchRunState(match);
    const isOther = last.current?.key !== selectedKey;
    const now = performance.now();
    const changedAt = state && last.current?.isAwaited ? last.current.changedAt : now;
    last.current = { key: selectedKey, isAwaited: !state, changedAt };
    if (!state) {
      if (isOther) resetMatchRunState();
      markRunning();
      return;
    }
    if (isOther) {
      markRunning.cancel();
      setMatchRunState(state);
      return;
    }
    const timer = setTimeout(setMatchRunState, changedAt + PUBLICATION_DELAY - now, state);
    return () => clearTimeout(timer);
  }, [match, selectedKey, markRunning]);

  useEffect(() => resetMatchRunState, []);
}
