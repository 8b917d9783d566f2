import { useEffect, useRef } from "react";
import {
  type MatchRunState,
  markMatchRunRunning,
  resetMatchRunState,
  setMatchRunState,
  useDebounced,
} from "../../../page/index.ts";
import type { TestStringMatch } from "./test-string-match.ts";

/** How long a result must last before the rest of the page hears of it, in milliseconds. */
const PUBLICATION_DELAY = 500;

/** What the page is told of a match; null while its run is awaited. */
function toMatchRunState({
  status,
  result,
  error,
  steps,
  time,
}: TestStringMatch): MatchRunState | null {
  if (status === "queued" || status === "running") return null;
  return { status: status === "negative" ? "success" : status, result, error, steps, time };
}

/**
 * Tells the page how the selected test string stands: at once that it runs, and what was found once
 * typing pauses. Another test string is told of at once.
 */
export function usePublishedMatch(match: TestStringMatch, selectedKey: string): void {
  const publishLater = useDebounced(setMatchRunState, PUBLICATION_DELAY, "cancel");
  const publishedKey = useRef<string>(undefined);

  useEffect(() => {
    const isOther = publishedKey.current !== selectedKey;
    publishedKey.current = selectedKey;
    publishLater.cancel();
    const state = toMatchRunState(match);
    if (!state) {
      if (isOther) resetMatchRunState();
      markMatchRunRunning();
    } else if (isOther) {
      setMatchRunState(state);
    } else {
      publishLater(state);
    }
  }, [match, selectedKey, publishLater]);

  useEffect(() => resetMatchRunState, []);
}
