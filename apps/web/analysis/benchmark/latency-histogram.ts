import { nearestRankPercentile, sortNumbers } from "./benchmark-statistics.ts";

/** The samples within a range of latencies, in milliseconds. */
export interface HistogramBucket {
  rangeStart: number;
  rangeEnd: number;
  midpoint: number;
  count: number;
  /** Of all samples, from 0 to 1. */
  share: number;
  /** With all buckets before it. */
  cumulativeShare: number;
}

/**
 * Sorts samples into buckets of one width, which the rule of Freedman and Diaconis gives. `allCount` includes the
 * samples that were left out.
 */
export function buildLatencyHistogram(
  samples: readonly number[],
  allCount = samples.length,
): HistogramBucket[] {
  const ascending = sortNumbers(samples);
  const total = ascending.length;
  if (total === 0) return [];
  const [low, high] = [ascending[0]!, ascending.at(-1)!];
  if (low === high) {
    const range = { rangeStart: low, rangeEnd: high, midpoint: low };
    const share = total / allCount;
    return [{ ...range, count: total, share, cumulativeShare: share }];
  }
  const middleHalf =
    nearestRankPercentile(ascending, 0.75) - nearestRankPercentile(ascending, 0.25);
  const fallbackCount = Math.min(24, Math.max(10, Math.ceil(Math.sqrt(total))));
  const wantedWidth = (2 * middleHalf) / Math.cbrt(total) || (high - low) / fallbackCount;
  const bucketCount = Math.max(8, Math.min(28, Math.ceil((high - low) / wantedWidth)));
  const width = (high - low) / bucketCount;

  const counts = new Array<number>(bucketCount).fill(0);
  for (const time of samples) {
    counts[Math.min(bucketCount - 1, Math.floor((time - low) / width))]!++;
  }
  let passed = 0;
  return counts.map((count, index) => {
    passed += count;
    const rangeStart = low + width * index;
    const rangeEnd = index === bucketCount - 1 ? high : rangeStart + width;
    return {
      rangeStart,
      rangeEnd,
      midpoint: (rangeStart + rangeEnd) / 2,
      count,
      share: count / allCount,
      cumulativeShare: passed / allCount,
    };
  });
}
