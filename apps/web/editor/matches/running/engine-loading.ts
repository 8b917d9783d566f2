import { createPageValue, usePageValue } from "../../../page/index.ts";

/** In milliseconds; an engine that loads in less is not worth a word. */
const UNNOTICED_WAIT = 500;

const isEngineLoading = createPageValue(false);

/** Whether the matches have to wait for their engine. */
export function useEngineLoading(): boolean {
  return usePageValue(isEngineLoading);
}

/** Notes that a run waits for its engine, until the answered function is called. */
export function startEngineWait(): () => void {
  const timer = setTimeout(() => isEngineLoading.set(true), UNNOTICED_WAIT);
  return () => {
    clearTimeout(timer);
    isEngineLoading.set(false);
  };
}
