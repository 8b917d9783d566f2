import { useEffect, useState } from "react";
import { type RootState, shallowEqual, useAppSelector } from "../../store/index.ts";
import type { UnitTestsState } from "../../store/unit-tests/index.ts";

/** In milliseconds. What takes no longer changes at once from the old results to the new. */
const SHORT_RUN = 150;

type Results = Pick<UnitTestsState, "testResults" | "runningTestKeys">;

function selectResults({ unitTests: { testResults, runningTestKeys } }: RootState): Results {
  return { testResults, runningTestKeys };
}

function selectIsComplete({ unitTests: { tests, testResults } }: RootState): boolean {
  return tests.every(({ key }) => Object.hasOwn(testResults, key));
}

/**
 * The results for the eye. Every edit takes them away and most often brings the same ones back a moment
 * later: shown as they come, the whole list would flicker.
 */
export function useShownResults(): Results {
  const results = useAppSelector(selectResults, shallowEqual);
  const isComplete = useAppSelector(selectIsComplete);
  const [isLongRun, setIsLongRun] = useState(false);
  const [shown, setShown] = useState(results);

  useEffect(() => {
    if (isComplete) return;
    const timer = setTimeout(() => setIsLongRun(true), SHORT_RUN);
    return () => {
      clearTimeout(timer);
      setIsLongRun(false);
    };
  }, [isComplete]);

  const next = isComplete || isLongRun ? results : shown;
  if (next !== shown) setShown(next);
  return next;
}
