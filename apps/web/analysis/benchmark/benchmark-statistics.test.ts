/*
 * Checks the figures, timeline and histogram of a benchmark against small inputs whose results can
 * be worked out by hand. Sample times go through `compute` for the statistics, or straight into
 * the histogram builder. Nothing is measured here, so the results don't depend on the machine's
 * speed.
 */
import { expect, test } from "vitest";
import { computeBenchmarkStatistics } from "./benchmark-statistics.ts";
import { buildLatencyHistogram } from "./latency-histogram.ts";

const compute = (times: number[]) =>
  computeBenchmarkStatistics({ testStringCount: 1, warmupDuration: 0, warmupTimes: [], times });

test("the figures of a few samples", () => {
  // With two samples the median's rank is ceil(2 × 0.5) = 1, so it is the lower value, 1, and not
  // the mean of both.
  expect(compute([3, 1])).toMatchObject({ median: 1, p95: 3, p99: 3, avg: 2, stdDev: 1, min: 1 });
  const untimed = { avg: 0, max: 0, opsPerSec: 0, smallestPositiveTime: null };
  // An average of 0 must not be divided by, so the throughput is 0 rather than Infinity.
  expect(compute([0, 0])).toMatchObject(untimed);
  expect(compute([])).toMatchObject({ ...untimed, median: 0, stdDev: 0, chartPoints: [] });
});

test("the timeline of many samples keeps the ends and the extremes of each bucket", () => {
  expect(compute(new Array(240).fill(1)).chartPoints).toHaveLength(240);
  const times = new Array(241).fill(5);
  times[6] = 1;
  times[7] = 9;
  const { chartBucketSize, chartPoints } = compute(times);
  // 241 samples are one too many for single points: ceil(241 / 60) = 5 per bucket. The second
  // bucket holds samples 6 to 10, of which 9 is dropped, being neither an end nor an extreme.
  expect(chartBucketSize).toBe(5);
  const second = chartPoints.filter(({ sample }) => sample > 5 && sample <= 10);
  expect(second.map(({ sample, time }) => [sample, time])).toEqual([
    [6, 5],
    [7, 1],
    [8, 9],
    [10, 5],
  ]);
  expect(second.at(-1)).toMatchObject({ rollingMedian: 5, rollingP95: 9 });
  expect(chartPoints.at(-1)).toMatchObject({ sample: 241 });
});

test("the histogram counts every sample once, also where most are equal", () => {
  expect(buildLatencyHistogram([2, 2, 2])).toEqual([
    { rangeStart: 2, rangeEnd: 2, midpoint: 2, count: 3, share: 1, cumulativeShare: 1 },
  ]);
  // Half of the samples span no width here, so the bucket width comes from the fallback count:
  // ceil(sqrt(100)) = 10 buckets, each 0.2 wide.
  const buckets = buildLatencyHistogram([...new Array(99).fill(1), 3]);
  expect(buckets[0]).toMatchObject({ rangeStart: 1, count: 99, share: 0.99 });
  expect(buckets.at(-1)).toMatchObject({ rangeEnd: 3, count: 1, cumulativeShare: 1 });
  expect(buckets.length).toBeGreaterThanOrEqual(10);
  // One that is left out is still one of all.
  expect(buildLatencyHistogram([1, 2, 3], 4).at(-1)).toMatchObject({ cumulativeShare: 0.75 });
});
