/*
 * Draws the samples of a benchmark twice: as curves in the order they were measured, and as a
 * histogram of how long they took. BenchmarkCharts works out one latency limit for both. The
 * timeline clamps slower samples to it, while the histogram leaves them out and a fact beside its
 * title counts them. Both charts turn values into percentages of an axis and find the reading to
 * show by an index into their stops, so the stops must keep the order of the data they were made
 * from.
 */
import { t } from "@sievelab/translations";
import { type ReactNode, useId, useMemo } from "react";
import { PERCENT_FORMAT, useDurationFormatter, useNumberFormat } from "../../page/index.ts";
import {
  ChartFrame,
  ChartLegendItem,
  ChartPanel,
  Plot,
  type PlotAxis,
  PlotBar,
  PlotCurves,
  type PlotPoint,
  StatTile,
  toLinePath,
  toPercent,
} from "../../ui/charts/index.ts";
import { MetaList, MetaListItem, SectionHeading } from "../../ui/index.ts";
import styles from "./benchmark.module.css";
import type { BenchmarkStatistics, TimelinePoint } from "./benchmark-statistics.ts";
import { buildLatencyHistogram, type HistogramBucket } from "./latency-histogram.ts";

/**
 * Each color is named once, because the curve, its reading and its legend entry must agree.
 */
const BLUE = "var(--color-primary-action-blue)";
const PINK = "var(--color-secondary-pink)";
const ORANGE = "var(--color-secondary-orange)";

/**
 * The greatest latency that the charts show. In ten seconds a few samples wait for the machine and take a
 * hundred times as long as all others, which would then lie in one line and in one bar.
 */
function getLatencyLimit({ p99, max }: BenchmarkStatistics): number {
  // Without this, samples that all took 0 would give an axis from 0 to 0, on which nothing can be
  // placed.
  if (max === 0) return 1;
  // With a p99 of 2 and a maximum of 200 the limit is min(216, 3) = 3, so the outlier is cut. With
  // a p99 of 1.9 and a maximum of 2 it is min(2.16, 2.85) = 2.16, and all samples fit with a
  // little room above. A p99 of 0 would make the limit 0, so then the maximum alone decides.
  return p99 > 0 ? Math.min(1.08 * max, 1.5 * p99) : 1.08 * max;
}

export function BenchmarkCharts({ statistics }: { statistics: BenchmarkStatistics }) {
  const { rawSamples, min, max, chartBucketSize, smallestPositiveTime } = statistics;
  const formatNumber = useNumberFormat();
  const formatDuration = useDurationFormatter();
  // For times of samples, in contrast to formatDuration, which is for the limit and the bucket
  // widths. The smallest positive time is null when there is none, and the option is then left
  // undefined.
  const formatTime = useDurationFormatter({ min: smallestPositiveTime ?? undefined });
  const limit = getLatencyLimit(statistics);
  // Filtering and counting go through all raw samples, so the result is kept until the samples or
  // the limit change.
  const [buckets, slowerCount] = useMemo(() => {
    // Slower samples get no bucket, but the full number of samples is still passed along as the
    // total. Of 1000 samples with 3 above the limit, 997 are sorted into buckets and slowerCount
    // is 3.
    const shown = rawSamples.filter((time) => time <= limit);
    return [buildLatencyHistogram(shown, rawSamples.length), rawSamples.length - shown.length];
  }, [rawSamples, limit]);
  // One bucket stands for all in the fact about the width, which holds as long as the buckets are
  // equally wide.
  const [first] = buckets;
  // Undefined when there are no samples; the facts then show a dash and leave min and max unread.
  const latest = rawSamples.at(-1);
  return (
    <section className={styles.charts} aria-label={t("Benchmark charts")}>
      <BenchmarkChartCard
        title={t("Execution timeline")}
        facts={[
          t("Latest: {1}", latest === undefined ? "—" : formatTime(latest)),
          latest === undefined
            ? t("Range: {1}", "—")
            : t("Range: {1} to {2}", formatTime(min), formatTime(max)),
          chartBucketSize > 1
            ? t("{1} samples per bucket", formatNumber(chartBucketSize))
            : t("All samples"),
        ]}
      >
        <BenchmarkTimelineChart statistics={statistics} limit={limit} />
      </BenchmarkChartCard>
      <BenchmarkChartCard
        title={t("Latency distribution")}
        facts={[
          buckets.length === 0
            ? t("No samples")
            : t(buckets.length === 1 ? "{1} bucket" : "{1} buckets", buckets.length),
          t("Bucket width: {1}", first ? formatDuration(first.rangeEnd - first.rangeStart) : "—"),
          slowerCount > 0 &&
            t("Not shown: {1} above {2}", formatNumber(slowerCount), formatDuration(limit)),
        ]}
      >
        <LatencyHistogramChart buckets={buckets} />
      </BenchmarkChartCard>
    </section>
  );
}

interface BenchmarkChartCardProps {
  title: string;
  /**
   * False leaves a fact out, so that callers can write a condition in place. The texts serve as
   * React keys and must differ within one card.
   */
  facts: (string | false)[];
  children: ReactNode;
}

function BenchmarkChartCard({ title, facts, children }: BenchmarkChartCardProps) {
  return (
    <section className={styles.card}>
      <SectionHeading text={title}>
        <MetaList>
          {facts.map((fact) => fact && <MetaListItem key={fact}>{fact}</MetaListItem>)}
        </MetaList>
      </SectionHeading>
      {children}
    </section>
  );
}

interface BenchmarkTimelineChartProps {
  statistics: BenchmarkStatistics;
  /** Slower samples touch the upper edge. */
  limit: number;
}

/** How long the samples took, in their order. */
function BenchmarkTimelineChart({ statistics, limit }: BenchmarkTimelineChartProps) {
  const { chartPoints, smallestPositiveTime } = statistics;
  // The area refers to its gradient by id, and ids are shared by the whole page, so a fixed one
  // could pick up the gradient of another chart.
  const fill = useId();
  const formatNumber = useNumberFormat();
  const formatDuration = useDurationFormatter();
  const formatTime = useDurationFormatter({ min: smallestPositiveTime ?? undefined });
  const stops = useMemo(() => chartPoints.map(({ sample }) => sample), [chartPoints]);
  // Samples count from 1. The end is at least 2, because a single sample, or none, would otherwise
  // leave the axis without any length.
  const x: PlotAxis = {
    from: 1,
    to: Math.max(2, stops.at(-1) ?? 0),
    label: t("Measured sample sequence"),
    format: formatNumber,
    isWhole: true,
  };
  const y: PlotAxis = { from: 0, to: limit, label: t("Latency"), format: formatDuration };
  // Serves the latency and both rolling figures, so that all three are cut at the same limit.
  const getPoints = (field: keyof TimelinePoint) =>
    chartPoints.map((point): PlotPoint => {
      // SVG counts downwards from the top, hence the subtraction. With a limit of 3, a time of 1.5
      // lies at 50 and a time of 200 is clamped to 3 and lies at 0, the upper edge. Without the
      // clamp the curve would leave the plot.
      const top = 100 - toPercent(Math.min(point[field], limit), y);
      return [toPercent(point.sample, x), top];
    });
  // Used twice: as the line, and as the area below it. For the area, V100H0Z goes down to the
  // bottom, back to the left edge and closes the shape. An empty path gets no area, since those
  // commands need a point to start from.
  const latency = toLinePath(getPoints("time"));
  const series = [
    { label: t("Latency"), color: BLUE, field: "time" },
    { label: t("Rolling median"), color: PINK, field: "rollingMedian" },
    { label: t("Rolling p95"), color: ORANGE, field: "rollingP95" },
  ] as const;
  return (
    <>
      <Plot
        label={t("Execution timeline")}
        x={x}
        y={y}
        stops={stops}
        renderReading={(index) => {
          // The index refers to stops, which has one entry for each chart point, so the point
          // exists. The reading takes the time as measured, not clamped: a sample that touches the
          // upper edge still shows how long it really took.
          const point = chartPoints[index]!;
          return (
            <ChartPanel title={t("Sample {1}", formatNumber(point.sample))}>
              {series.map(({ label, color, field }) => (
                <StatTile
                  key={field}
                  color={color}
                  label={label}
                  value={formatTime(point[field])}
                />
              ))}
            </ChartPanel>
          );
        }}
      >
        <PlotCurves>
          <linearGradient id={fill} x2="0" y2="1">
            <stop stopColor={BLUE} stopOpacity="0.4" />
            <stop offset="1" stopColor={BLUE} stopOpacity="0.05" />
          </linearGradient>
          {latency && <path d={`${latency}V100H0Z`} fill={`url(#${fill})`} />}
          <path d={latency} stroke={BLUE} strokeWidth="1" />
          <path d={toLinePath(getPoints("rollingMedian"))} stroke={PINK} strokeWidth="1.5" />
          <path d={toLinePath(getPoints("rollingP95"))} stroke={ORANGE} strokeWidth="1.5" />
        </PlotCurves>
      </Plot>
      <ChartFrame>
        {series.map(({ label, color }) => (
          <ChartLegendItem key={label} label={label} color={color} />
        ))}
      </ChartFrame>
    </>
  );
}

/** How many samples took how long. */
function LatencyHistogramChart({ buckets }: { buckets: readonly HistogramBucket[] }) {
  const formatNumber = useNumberFormat();
  const formatShare = useNumberFormat(PERCENT_FORMAT);
  const formatDuration = useDurationFormatter();
  // Runs from the start of the first bucket to the end of the last, so the buckets must be in
  // ascending order. Without buckets both are 0, and the axis below becomes 0 to 1.
  const [start, end] = [buckets[0]?.rangeStart ?? 0, buckets.at(-1)?.rangeEnd ?? 0];
  const x: PlotAxis = {
    from: start,
    to: end > start ? end : start + 1,
    label: t("Latency bucket midpoint"),
    format: formatDuration,
  };
  // Leaves 5 percent of room above the highest bar: a largest count of 40 gives 42. Counting from
  // 1 keeps the axis from having no height when there are no buckets.
  const y: PlotAxis = {
    from: 0,
    to: 1.05 * buckets.reduce((most, { count }) => Math.max(most, count), 1),
    label: t("Samples"),
    format: formatNumber,
    isWhole: true,
  };
  // The second axis, at the end of the plot. Both curves are measured on it and the bars on y, so
  // a bar and a curve of equal height do not mean the same figure.
  const shares: PlotAxis = { from: 0, to: 1, label: t("Share"), format: formatShare };
  // A smooth curve would pass a bucket by that stands alone, as all do where the clock has few steps.
  const getCurve = (field: "share" | "cumulativeShare") =>
    toLinePath(
      buckets.map((bucket) => [
        toPercent(bucket.midpoint, x),
        100 - toPercent(bucket[field], shares),
      ]),
    );
  // The bars divide the plot evenly, while the curves are placed by midpoint; the two line up only
  // when the buckets are equally wide and leave no gaps. With four buckets from 0 to 8 the second
  // bar covers 25 to 50, and its midpoint 3 lies at 37.5, the middle. Without buckets this is
  // Infinity, but then no bar uses it.
  const width = 100 / buckets.length;
  return (
    <>
      <Plot
        label={t("Latency distribution")}
        x={x}
        y={y}
        endAxis={shares}
        stops={buckets.map(({ midpoint }) => midpoint)}
        renderReading={(index) => {
          // The stops are the midpoints of these same buckets, in the same order, so the index
          // fits.
          const { rangeStart, rangeEnd, count, share, cumulativeShare } = buckets[index]!;
          return (
            <ChartPanel title={`${formatDuration(rangeStart)} - ${formatDuration(rangeEnd)}`}>
              <StatTile color={BLUE} label={t("Samples")} value={formatNumber(count)} />
              <StatTile color={PINK} label={t("Share")} value={formatShare(share)} />
              <StatTile
                color={ORANGE}
                label={t("Cumulative")}
                value={formatShare(cumulativeShare)}
              />
            </ChartPanel>
          );
        }}
      >
        {buckets.map(({ midpoint, count }, index) => (
          <PlotBar key={midpoint} left={index * width} width={width} height={toPercent(count, y)} />
        ))}
        <PlotCurves>
          <path d={getCurve("share")} stroke={PINK} strokeWidth="1.8" />
          <path d={getCurve("cumulativeShare")} stroke={ORANGE} strokeWidth="2.2" />
        </PlotCurves>
      </Plot>
      <ChartFrame>
        <ChartLegendItem kind="bar" label={t("Raw sample count")} color={BLUE} />
        <ChartLegendItem label={t("Share")} color={PINK} />
        <ChartLegendItem label={t("Cumulative share")} color={ORANGE} />
      </ChartFrame>
    </>
  );
}
