import type { RegexData } from "@sievelab/schemas";
import { createMatchRunner, type FailedRun, type MatchRunner } from "../../engines/index.ts";
import { type BenchmarkStatistics, computeBenchmarkStatistics } from "./benchmark-statistics.ts";

/** What to measure and for how long; all times are in milliseconds. */
export interface BenchmarkRequest extends RegexData {
  /** A sample is one pass over all of them. */
  testStrings: readonly string[];
  duration: number;
  /** Of a single match. */
  timeoutMs: number;
  warmupDuration: number;
}

export interface BenchmarkProgress {
  samples: number;
  /** The share of the measuring time that is over, from 0 to 1. */
  progress: number;
}

export type BenchmarkFailure = "no-input" | FailedRun["status"];

export type BenchmarkRunResult =
  | { status: "completed"; statistics: BenchmarkStatistics }
  | { status: "failed"; failure: BenchmarkFailure };

const REPORT_INTERVAL = 250;

/** Runs the same matches over and over. Gives null when the signal ended it. */
export async function runBenchmark(
  request: BenchmarkRequest,
  signal: AbortSignal,
  onProgress: (progress: BenchmarkProgress) => void,
): Promise<BenchmarkRunResult | null> {
  const { testStrings, warmupDuration, duration } = request;
  if (testStrings.length === 0) return { status: "failed", failure: "no-input" };
  const warmupTimes: number[] = [];
  const times: number[] = [];
  let lastReport = 0;
  const runner = createMatchRunner();
  try {
    const failure =
      (await takeSamples(warmupDuration, runner, request, signal, (time) => {
        warmupTimes.push(time);
      })) ??
      (await takeSamples(duration, runner, request, signal, (time, progress) => {
        times.push(time);
        if (performance.now() - lastReport < REPORT_INTERVAL) return;
        lastReport = performance.now();
        onProgress({ samples: times.length, progress });
      }));
    if (signal.aborted) return null;
    if (failure) return { status: "failed", failure };
    const samples = { testStringCount: testStrings.length, warmupDuration, warmupTimes, times };
    return { status: "completed", statistics: computeBenchmarkStatistics(samples) };
  } finally {
    runner.dispose();
  }
}

/**
 * Takes samples until the time is over or the signal fires. One that has begun is finished, so that each
 * of them holds every test string. Gives the reason when a match fails.
 */
async function takeSamples(
  duration: number,
  runner: MatchRunner,
  { testStrings, timeoutMs, flavor, regex, flags, delimiter }: BenchmarkRequest,
  signal: AbortSignal,
  onSample: (time: number, progress: number) => void,
): Promise<BenchmarkFailure | null> {
  const workerOptions = { flavor, isDebugging: false, calculateSteps: false };
  const start = performance.now();
  while (performance.now() < start + duration) {
    let time = 0;
    for (const testString of testStrings) {
      const outcome = await runner.runMatch(
        { regex, flags, delimiter, testString },
        { signal, timeoutMs, workerOptions },
      );
      if (signal.aborted || outcome.status === "aborted") return null;
      if (outcome.status !== "success") return outcome.status;
      time += outcome.data.time;
    }
    onSample(time, Math.min(1, (performance.now() - start) / duration));
  }
  return null;
}
