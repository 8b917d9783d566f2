import { useEffect, useEffectEvent } from "react";

/** How long to leave a server alone that did not answer, in milliseconds. */
const RETRY_PAUSE = 10_000;

/** Repeats what has failed, for as long as somebody looks at the failure. */
export function useRetry(hasFailed: boolean, retry: () => unknown): void {
  const repeat = useEffectEvent(retry);
  useEffect(() => {
    if (!hasFailed) return;
    const timer = setInterval(() => repeat(), RETRY_PAUSE);
    return () => clearInterval(timer);
  }, [hasFailed]);
}
