import { useEffect, useEffectEvent, useState } from "react";
import type { RunStatus } from "../../../frame/index.ts";
import { shallowEqual } from "../../../store/index.ts";
import type { TestStringMatch } from "../running/test-string-match.ts";
import type { TestStringMatches } from "../running/use-test-string-matches.ts";

/**
 * In milliseconds. Most runs are over by then, also those of a busy machine: the tabs need not be
 * drawn at every key press, and their spinner does not flicker.
 */
const RUN_DELAY = 100;

function getRunStatus({ status, result }: TestStringMatch): RunStatus {
  return status === "success" && result?.matchCount === 0 ? "negative" : status;
}

/** The status of each test string by its key; that of a short run is left out. */
export function useTabStatuses(matches: TestStringMatches["matches"]): Record<string, RunStatus> {
  const present = Object.fromEntries(
    Array.from(matches, ([key, match]) => [key, getRunStatus(match)]),
  );
  const [shown, setShown] = useState<Record<string, RunStatus>>(present);
  const isCurrent = shallowEqual(shown, present);
  const isRunning = Object.values(present).some(
    (status) => status === "running" || status === "queued",
  );
  if (!isCurrent && !isRunning) setShown(present);

  const showPresent = useEffectEvent(() => setShown(present));
  const isWaiting = isRunning && !isCurrent;
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(showPresent, RUN_DELAY);
    return () => clearTimeout(timer);
  }, [isWaiting]);
  return shown;
}
