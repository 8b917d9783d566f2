import { useEffect, useState } from "react";
import type { RunStatus } from "../../../frame/index.ts";
import { shallowEqual } from "../../../state/index.ts";
import type { TestStringMatches } from "../running/use-test-string-matches.ts";

/** In milliseconds. Most runs are over by then, and the tabs need not be drawn at every key press. */
const RUN_DELAY = 25;

/** The status of each test string by its key; that of a short run is left out. */
export function useTabStatuses(matches: TestStringMatches["matches"]): Record<string, RunStatus> {
  const present = Object.fromEntries(Array.from(matches, ([key, { status }]) => [key, status]));
  const [shown, setShown] = useState<Record<string, RunStatus>>(present);
  const isCurrent = shallowEqual(shown, present);
  const isRunning = Object.values(present).includes("running");
  if (!isCurrent && !isRunning) setShown(present);

  useEffect(() => {
    if (isCurrent || !isRunning) return;
    const timer = setTimeout(() => setShown(present), RUN_DELAY);
    return () => clearTimeout(timer);
  });
  return shown;
}
