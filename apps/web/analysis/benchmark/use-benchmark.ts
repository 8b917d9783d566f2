import { useEffect, useMemo, useState } from "react";
import {
  selectEnabledTestStrings,
  shallowEqual,
  useActiveRegex,
  useActiveRegexDetails,
  useActiveRegexSource,
  useAppSelector,
} from "../../store/index.ts";
import {
  type BenchmarkProgress,
  type BenchmarkRequest,
  type BenchmarkRunResult,
  runBenchmark,
} from "./run-benchmark.ts";

/** What the active pattern runs on: a unit test's text, the editor's test strings or a layer's input. */
function useTestStrings(testId: number | null): readonly string[] | null {
  const source = useActiveRegexSource();
  const layerInput = useActiveRegexDetails()?.input ?? null;
  return useAppSelector((state) => {
    if (testId !== null) {
      const test = state.unitTests.tests[testId];
      return test ? [test.testString] : null;
    }
    if (source?.kind === "regex-editor") {
      return selectEnabledTestStrings(state).map(({ value }) => value ?? "");
    }
    return layerInput === null ? null : [layerInput];
  }, shallowEqual);
}

/** The same record until something in it changes; null while there is nothing to run. */
function useBenchmarkRequest(
  testId: number | null,
  warmupDuration: number,
): BenchmarkRequest | null {
  const regexData = useActiveRegex();
  const testStrings = useTestStrings(testId);
  const duration = useAppSelector(({ settings }) => settings.benchmarkDuration);
  const timeoutMs = useAppSelector(({ settings }) => settings.maxExecutionTime);
  return useMemo(
    () =>
      regexData &&
      testStrings && { ...regexData, testStrings, duration, timeoutMs, warmupDuration },
    [regexData, testStrings, duration, timeoutMs, warmupDuration],
  );
}

export type BenchmarkState =
  | { status: "warming-up" }
  | { status: "running"; progress: BenchmarkProgress }
  | BenchmarkRunResult;

/** Measures the active pattern, and again whenever it or one of its texts changes. */
export function useBenchmark(testId: number | null, warmupDuration: number) {
  const request = useBenchmarkRequest(testId, warmupDuration);
  const [state, setState] = useState<BenchmarkState>({ status: "warming-up" });
  const [run, setRun] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another run measures the same anew
  useEffect(() => {
    if (!request) return;
    const controller = new AbortController();
    setState({ status: "warming-up" });
    runBenchmark(request, controller.signal, (progress) =>
      setState({ status: "running", progress }),
    ).then((result) => result && !controller.signal.aborted && setState(result));
    return () => controller.abort();
  }, [request, run]);

  const isBusy = state.status === "warming-up" || state.status === "running";
  return { state, isRunning: request !== null && isBusy, runAgain: () => setRun(run + 1) };
}
