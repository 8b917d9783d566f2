/*
 * Lays out the outcome of a finished benchmark: the key figures with the button to run again at
 * the side, the charts and notes on the method in the main part. All of them read the same
 * statistics object and compute nothing but a few ratios. Figures that would need a division by
 * zero, or samples that do not exist, are replaced by a dash or another text.
 */
import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import {
  ONE_DECIMAL_FORMAT,
  PERCENT_FORMAT,
  useDurationFormatter,
  useNumberFormat,
} from "../../page/index.ts";
import { StatDefinition } from "../../ui/index.ts";
import styles from "./benchmark.module.css";
import { BenchmarkCharts } from "./benchmark-charts.tsx";
import type { BenchmarkStatistics } from "./benchmark-statistics.ts";

interface BenchmarkResultsViewProps {
  statistics: BenchmarkStatistics;
  /**
   * Handed in ready-made, so this view needs to know nothing of how a run is started.
   */
  runAgainButton: ReactNode;
}

export function BenchmarkResultsView({ statistics, runAgainButton }: BenchmarkResultsViewProps) {
  return (
    <div className={styles.results}>
      <aside className={styles.figures} aria-label={t("Benchmark results")}>
        <BenchmarkStatsPanel statistics={statistics} />
        {runAgainButton}
      </aside>
      <div className={styles.main}>
        <BenchmarkCharts statistics={statistics} />
        <BenchmarkMethodNotes statistics={statistics} />
      </div>
    </div>
  );
}

/**
 * Shared by the figures and the notes, which each take what they need from the same statistics.
 */
interface StatisticsProps {
  statistics: BenchmarkStatistics;
}

/**
 * Two ratios are guarded, because very short runs can be measured as 0. P99 over median appears
 * only for a positive median: 6 over 2 gives 3 times the median. Jitter is the standard deviation
 * over the average, so 0.5 over 2 gives 25 percent, and a dash if the average is 0.
 */
function BenchmarkStatsPanel({ statistics }: StatisticsProps) {
  const { rawSamples, avg, median, p95, p99, stdDev, opsPerSec } = statistics;
  const { smallestPositiveTime, warmupDuration, warmupSamples, warmupAvg } = statistics;
  const formatNumber = useNumberFormat();
  const formatShare = useNumberFormat(PERCENT_FORMAT);
  const formatRatio = useNumberFormat(ONE_DECIMAL_FORMAT);
  const formatDuration = useDurationFormatter();
  // Formats the latencies taken from samples, with the smallest positive time as its min. The
  // standard deviation and the warmup duration are no such times and go through formatDuration.
  const formatTime = useDurationFormatter({ min: smallestPositiveTime ?? undefined });
  // Decides on the details only: without samples the average and the deviation give way to a text,
  // while the median above is still formatted.
  const hasSamples = rawSamples.length > 0;
  const noSamples = t("Collecting measured samples");

  // Goes from the least known to the most. A duration of 0 means that there was no warmup; an
  // average of null means that one was set but has no average to tell; otherwise the number of
  // runs and their average follow. The order matters, since formatTime must not get null.
  function describeWarmup(): string {
    if (warmupDuration === 0) return t("No warmup phase skipped");
    const duration = formatDuration(warmupDuration);
    // Compared with null, not tested for truth, because an average of 0 is a real measurement.
    if (warmupAvg === null) return t("{1} warmup configured", duration);
    return t(
      warmupSamples === 1
        ? "{1} warmup excluded, {2} run, avg {3}"
        : "{1} warmup excluded, {2} runs, avg {3}",
      duration,
      formatNumber(warmupSamples),
      formatTime(warmupAvg),
    );
  }

  return (
    <dl aria-label={t("Benchmark results")}>
      <StatDefinition
        label={t("Median latency")}
        value={formatTime(median)}
        detail={hasSamples ? t("Average {1}", formatTime(avg)) : noSamples}
      />
      <StatDefinition
        label={t("95th percentile")}
        value={formatTime(p95)}
        detail={
          median > 0
            ? t("P99 {1} · {2}× median", formatTime(p99), formatRatio(p99 / median))
            : t("P99 {1}", formatTime(p99))
        }
      />
      <StatDefinition
        label={t("Estimated engine throughput")}
        value={opsPerSec > 0 ? t("{1} ops/s", formatNumber(opsPerSec)) : "—"}
        detail={t("Based on average engine execution time")}
      />
      <StatDefinition
        label={t("Measured samples")}
        value={formatNumber(rawSamples.length)}
        detail={describeWarmup()}
      />
      <StatDefinition
        label={t("Jitter")}
        value={avg > 0 ? formatShare(stdDev / avg) : "—"}
        detail={hasSamples ? t("Std. deviation {1}", formatDuration(stdDev)) : noSamples}
      />
    </dl>
  );
}

/**
 * Some notes depend on the run. The one about summed times appears only for more than one test
 * string, and the one about the timeline uses the same test, a bucket size above 1, as the fact
 * beside that chart, so the two must change together.
 */
function BenchmarkMethodNotes({ statistics }: StatisticsProps) {
  const { testStringCount, chartBucketSize, smallestPositiveTime } = statistics;
  const { warmupDuration, warmupSamples, warmupAvg } = statistics;
  const formatNumber = useNumberFormat();
  const formatDuration = useDurationFormatter();
  const formatTime = useDurationFormatter({ min: smallestPositiveTime ?? undefined });

  // Tells the same three cases as the function of this name in the panel, but in whole sentences.
  // A new case has to be added to both.
  function describeWarmup(): string {
    if (warmupDuration === 0) return t("No warmup phase ran before measurement began.");
    const duration = formatDuration(warmupDuration);
    if (warmupAvg === null) {
      return t("A {1} warmup phase is excluded before measured samples begin.", duration);
    }
    // Singular and plural are two complete texts rather than one with a swapped word, so that each
    // can be translated as a whole. The numbers fill the places in the order of the arguments:
    // duration, runs, average.
    return t(
      warmupSamples === 1
        ? "A {1} warmup phase ran before measurement began. {2} warmup run was excluded. Avg warmup latency: {3}."
        : "A {1} warmup phase ran before measurement began. {2} warmup runs were excluded. Avg warmup latency: {3}.",
      duration,
      formatNumber(warmupSamples),
      formatTime(warmupAvg),
    );
  }

  return (
    <section className={styles.notes}>
      <h2>{t("How this is measured")}</h2>
      <ul>
        {testStringCount > 1 && (
          <li>
            {t(
              "Each sample sums execution time across all {1} enabled test strings. One throughput operation runs the full set.",
              formatNumber(testStringCount),
            )}
          </li>
        )}
        <li>{describeWarmup()}</li>
        <li>
          {chartBucketSize > 1
            ? t(
                "The execution timeline groups up to {1} measured samples per bucket and preserves the first, last, fastest, and slowest sample in each bucket.",
                formatNumber(chartBucketSize),
              )
            : t("The execution timeline plots every measured sample.")}
        </li>
        <li>
          {t(
            "Benchmarking runs on your local system. Latency uses engine-reported execution time and excludes worker messaging and UI rendering. Compare patterns, flags, and test inputs only under identical conditions.",
          )}
        </li>
        <li>
          {t(
            "Throughput is estimated from engine time, not end-to-end application performance. Very short timings are limited by the engine clock precision.",
          )}
        </li>
      </ul>
    </section>
  );
}
