import type { EngineErrorValue } from "@sievelab/worker-client";
import { useEffect, useMemo, useState } from "react";
import { DEFAULT_DEBUG_EVENT_LIMIT, getRunError } from "../../engines/index.ts";
import { useActiveRegex, useActiveRegexDetails, useAppSelector } from "../../store/index.ts";
import { type DebuggerRequest, type RecordedTrace, recordTrace } from "./record-trace.ts";

export const MAX_DEBUG_EVENT_LIMIT = 1_000_000;

/** The same record until something in it changes; null when the engine cannot be watched at it. */
function useDebuggerRequest(testId: number | null): DebuggerRequest | null {
  const regexData = useActiveRegex();
  const input = useActiveRegexDetails()?.input ?? null;
  const testString = useAppSelector(({ unitTests }) =>
    testId === null ? input : (unitTests.tests[testId]?.testString ?? null),
  );
  return useMemo(() => {
    if (regexData?.flavor !== "pcre2" || testString === null) return null;
    const { regex, flags, delimiter } = regexData;
    return { regex, flags, delimiter, testString };
  }, [regexData, testString]);
}

type RecordingState =
  | { status: "loading" | "empty" }
  | { status: "error"; error: EngineErrorValue }
  | ({ status: "ready" } & RecordedTrace);

const loading: RecordingState = { status: "loading" };

/** Records the pattern's run over its text, and again whenever one of them changes. */
export function useRegexDebugger(testId: number | null) {
  const request = useDebuggerRequest(testId);
  const [wish, setWish] = useState({ request, eventLimit: DEFAULT_DEBUG_EVENT_LIMIT });
  // Who wanted more events wanted them of that very run.
  const eventLimit = wish.request === request ? wish.eventLimit : DEFAULT_DEBUG_EVENT_LIMIT;
  const [recording, setRecording] = useState({ request, state: loading });
  const state = recording.request === request ? recording.state : loading;

  useEffect(() => {
    if (!request) return;
    const controller = new AbortController();
    // Lets go of the last trace, which may be large, before the next one is made.
    setRecording({ request, state: loading });
    recordTrace(request, eventLimit, controller.signal).then((run) => {
      if (controller.signal.aborted || run.status === "aborted") return;
      if (run.status !== "success") {
        setRecording({ request, state: { status: "error", error: getRunError(run) } });
      } else if (run.data) {
        setRecording({ request, state: { status: "ready", ...run.data } });
      } else {
        setRecording({ request, state: { status: "empty" } });
      }
    });
    return () => controller.abort();
  }, [request, eventLimit]);

  const canRecordMore =
    state.status === "ready" &&
    state.trace.limitReached === "events" &&
    eventLimit < MAX_DEBUG_EVENT_LIMIT;
  return {
    request,
    state,
    onRecordMore: canRecordMore
      ? () => setWish({ request, eventLimit: Math.min(2 * eventLimit, MAX_DEBUG_EVENT_LIMIT) })
      : undefined,
  };
}
