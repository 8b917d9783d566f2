import { useEffect, useState } from "react";
import type { RunStatus } from "../../../frame/index.ts";
import type { MatchRun } from "../running/match-run.ts";
import type { TestStringMatch } from "../running/test-string-match.ts";

/**
 * In milliseconds. Most runs are over by then, also those of a busy machine: the tabs need not be
 * drawn at every key press, and their spinner does not flicker.
 */
const RUN_DELAY = 100;

/** What a tab says of a run; without one, that there is nothing to tell. */
export function getRunStatus(match: TestStringMatch | undefined): RunStatus {
  if (!match) return "idle";
  return match.status === "success" && match.result?.matchCount === 0 ? "negative" : match.status;
}

type Matches = ReadonlyMap<string, TestStringMatch>;

/** Compares in one pass: there may be a test string for each file of a large folder. */
function compareStatuses(shown: Matches, present: Matches) {
  let isCurrent = shown.size === present.size;
  let isRunning = false;
  for (const [key, match] of present) {
    const status = getRunStatus(match);
    isCurrent &&= getRunStatus(shown.get(key)) === status;
    isRunning ||= status === "running" || status === "queued";
  }
  return { isCurrent, isRunning };
}

/** The matches whose statuses the tabs show; short runs are left out. */
export function useTabStatuses({ matches }: MatchRun): Matches {
  const [shown, setShown] = useState(matches.get);
  useEffect(() => {
    let latest = matches.get();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const show = () => {
      timer = undefined;
      latest = matches.get();
      setShown(latest);
    };
    const unsubscribe = matches.subscribe(() => {
      const { isCurrent, isRunning } = compareStatuses(latest, matches.get());
      if (isRunning && !isCurrent) {
        timer ??= setTimeout(show, RUN_DELAY);
        return;
      }
      clearTimeout(timer);
      timer = undefined;
      if (!isCurrent) show();
    });
    return () => {
      unsubscribe();
      clearTimeout(timer);
    };
  }, [matches]);
  return shown;
}
