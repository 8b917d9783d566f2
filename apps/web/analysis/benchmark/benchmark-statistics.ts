/** What a run measured, in milliseconds. */
export interface BenchmarkSamples {
  testStringCount: number;
  warmupDuration: number;
  /** Of each pass over all test strings, before the measurement and in it. */
  warmupTimes: readonly number[];
  times: readonly number[];
}

/** The figures of a run; all times are in milliseconds. */
export interface BenchmarkStatistics {
  testStringCount: number;
  /** In the order in which they were taken. */
  rawSamples: readonly number[];
  avg: number;
  median: number;
  min: number;
  max: number;
  p95: number;
  p99: number;
  stdDev: number;
  opsPerSec: number;
  /** Null when the clock is too coarse for every sample. */
  smallestPositiveTime: number | null;
  warmupDuration: number;
  warmupSamples: number;
  warmupAvg: number | null;
  /** How many samples share a place in the timeline. */
  chartBucketSize: number;
  chartPoints: TimelinePoint[];
}

/** A sample in the timeline, with what was usual just then. */
export interface TimelinePoint {
  /** Counted from 1. */
  sample: number;
  time: number;
  rollingMedian: number;
  rollingP95: number;
}

const MOST_SINGLE_POINTS = 240;
const BUCKET_COUNT = 60;
const ROLLING_WINDOW = 30;

/** The least value that is not below a share `q` of all; 0 when there are none. */
export function nearestRankPercentile(ascending: ArrayLike<number>, q: number): number {
  const rank = Math.ceil(ascending.length * q) - 1;
  return ascending[Math.min(Math.max(rank, 0), ascending.length - 1)] ?? 0;
}

export function sortNumbers(values: readonly number[]): Float64Array {
  return Float64Array.from(values).sort();
}

function getAverage(values: readonly number[]): number | null {
  return values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : null;
}

export function computeBenchmarkStatistics({
  testStringCount,
  warmupDuration,
  warmupTimes,
  times,
}: BenchmarkSamples): BenchmarkStatistics {
  const ascending = sortNumbers(times);
  const avg = getAverage(times) ?? 0;
  const variance = getAverage(times.map((time) => (time - avg) ** 2)) ?? 0;
  const chartBucketSize =
    times.length <= MOST_SINGLE_POINTS ? 1 : Math.ceil(times.length / BUCKET_COUNT);
  return {
    testStringCount,
    rawSamples: times,
    avg,
    median: nearestRankPercentile(ascending, 0.5),
    min: ascending[0] ?? 0,
    max: ascending.at(-1) ?? 0,
    p95: nearestRankPercentile(ascending, 0.95),
    p99: nearestRankPercentile(ascending, 0.99),
    stdDev: Math.sqrt(variance),
    opsPerSec: avg > 0 ? 1000 / avg : 0,
    smallestPositiveTime: ascending.find((time) => time > 0) ?? null,
    warmupDuration,
    warmupSamples: warmupTimes.length,
    warmupAvg: getAverage(warmupTimes),
    chartBucketSize,
    chartPoints: buildTimeline(times, chartBucketSize),
  };
}

function buildTimeline(times: readonly number[], bucketSize: number): TimelinePoint[] {
  const points: TimelinePoint[] = [];
  for (let start = 0; start < times.length; start += bucketSize) {
    for (const index of getBucketRepresentatives(times, start, bucketSize)) {
      const window = sortNumbers(times.slice(Math.max(0, index + 1 - ROLLING_WINDOW), index + 1));
      points.push({
        sample: index + 1,
        time: times[index]!,
        rollingMedian: nearestRankPercentile(window, 0.5),
        rollingP95: nearestRankPercentile(window, 0.95),
      });
    }
  }
  return points;
}

/** The first, fastest, slowest and last sample of a bucket, in their order. */
function getBucketRepresentatives(times: readonly number[], start: number, size: number): number[] {
  const end = Math.min(start + size, times.length);
  let [fastest, slowest] = [start, start];
  for (let index = start; index < end; index++) {
    if (times[index]! < times[fastest]!) fastest = index;
    if (times[index]! > times[slowest]!) slowest = index;
  }
  return [...new Set([start, fastest, slowest, end - 1])].sort((a, b) => a - b);
}
