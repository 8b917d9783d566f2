import type { EngineErrorValue, WorkerRunOutcome } from "@sievelab/worker-client";
import { useEffect, useMemo, useState } from "react";
import { DEFAULT_DEBUG_EVENT_LIMIT, getRunError } from "../../engines/index.ts";
import { useActiveRegex, useActiveRegexDetails, useAppSelector } from "../../store/index.ts";
import { type DebuggerRequest, type RecordedTrace, recordTrace } from "./record-trace.ts";

const MAX_DEBUG_EVENT_LIMIT = 1_000_000;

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
  const run = useMemo(() => request && { request, eventLimit }, [request, eventLimit]);
  const [recording, setRecording] = useState({ run, state: loading });
  const state = recording.run === run ? recording.state : loading;

  useEffect(() => {
    if (!run) return;
    const controller = new AbortController();
    // Lets go of the last trace, which may be large, before the next one is made.
    setRecording({ run, state: loading });
    recordTrace(run.request, run.eventLimit, controller.signal).then((outcome) => {
      if (controller.signal.aborted || outcome.status === "aborted") return;
      setRecording({ run, state: getRecordingState(outcome) });
    });
    return () => controller.abort();
  }, [run]);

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

function getRecordingState(
  outcome: Exclude<WorkerRunOutcome<RecordedTrace | null>, { status: "aborted" }>,
): RecordingState {
  if (outcome.status !== "success") return { status: "error", error: getRunError(outcome) };
  return outcome.data ? { status: "ready", ...outcome.data } : { status: "empty" };
}
