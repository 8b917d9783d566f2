/*
 * Draws the share of solvers at each length as bars, with a smoothed curve over them and markers
 * for the record, the median and the user. The horizontal axis counts positions in the summary's
 * entries, not characters, so lengths stand evenly spaced whatever the gaps between them. Bars,
 * curve and markers turn positions into percentages through toPercent with the same axis objects,
 * which keeps them aligned.
 */
import { formatOrdinal, t } from "@sievelab/translations";
import { useMemo } from "react";
import { PERCENT_FORMAT, useNumberFormat } from "../../page/index.ts";
import {
  ChartFrame,
  ChartLegendItem,
  ChartPanel,
  Plot,
  type PlotAxis,
  PlotCurves,
  type PlotPoint,
  StatTile,
  toPercent,
  toSmoothPath,
} from "../../ui/charts/index.ts";
import styles from "./quiz-chart.module.css";
import { type QuizSummary, smoothQuizDistribution } from "./quiz-summary.ts";

interface QuizChartProps {
  summary: QuizSummary;
  /** The length of the user's best answer. */
  best: number;
  formatCount: (count: number) => string;
}

/** How many solvers reached each length, with a curve through them, and where the user is. */
export function QuizChart({ summary, best, formatCount }: QuizChartProps) {
  const { entries, median, userEntry } = summary;
  const formatShare = useNumberFormat(PERCENT_FORMAT);
  // Needs at least one entry: an empty list would give -Infinity here and make entries[0]
  // undefined below. QuizSolutionStatistics renders the chart only when there are entries.
  const highest = Math.max(...entries.map(({ totalUsersPercent }) => totalUsersPercent));
  // Half a step on either side leaves room for the first and last bars. With 3 entries the axis
  // runs from -0.5 to 2.5.
  const x: PlotAxis = {
    from: -0.5,
    to: entries.length - 0.5,
    label: t("Characters (shorter is better)"),
    // Indexes entries, so it takes whole positions, as the ticks and stops are. A median can lie
    // at 1.5, which is why its marker takes the score from the median itself.
    format: (position) => formatCount(entries[position]!.score),
    ticks: entries
      .map(({ position }) => position)
      .filter((each) => each % getTickStep(entries.length) === 0),
  };
  // The top is rounded up to a multiple of 5: a highest share of 33.3 gives 35. Where no length
  // has a solver the highest is 0, and the fallback of 5 keeps the axis from having no height.
  const y: PlotAxis = {
    from: 0,
    to: Math.ceil(highest / 5) * 5 || 5,
    label: t("Share of solvers"),
    format: (percent) => formatShare(percent / 100),
  };
  // Smoothing goes through all entries for each point of the curve, so it is repeated only for a
  // new summary. This works because QuizSolutionStatistics memoizes the summary too.
  const curve = useMemo(() => smoothQuizDistribution(summary), [summary]);
  // SVG counts y downwards, hence 100 minus the percentage; the bars use a height and need no such
  // turn. The filled area reuses this path, drops to the baseline at 100 and runs back to position
  // 0.
  const path = toSmoothPath(
    curve.map(
      ({ position, totalUsersPercent }): PlotPoint => [
        toPercent(position, x),
        100 - toPercent(totalUsersPercent, y),
      ],
    ),
  );
  // Labels of markers past the middle go to the left side. With 3 entries the middle is 1, so a
  // user at position 2 gets "left" and one at position 1 gets "right".
  const middle = (entries.length - 1) / 2;
  // Relies on the shortest length coming first, which makes position 0 the record. A missing
  // median or user entry is null, and && hands that null on for the filter to drop.
  const markers = [
    { kind: "record", position: 0, label: t("Record: {1}", formatCount(entries[0]!.score)) },
    median && {
      kind: "median",
      position: median.position,
      label: t("Median: {1}", formatCount(median.score)),
    },
    userEntry && {
      kind: "user",
      position: userEntry.position,
      label: t("You: {1}", formatCount(best)),
    },
  ].filter((marker) => marker !== null);

  return (
    <section className={styles.chart} aria-label={t("Solution lengths")}>
      <Plot
        label={t("Solution lengths")}
        x={x}
        y={y}
        stops={entries.map(({ position }) => position)}
        renderReading={(position) => {
          const { score, rank, totalUsers, totalUsersPercent } = entries[position]!;
          const length = formatCount(score);
          return (
            <ChartPanel
              title={
                score === best
                  ? t("Your best: {1} characters", length)
                  : t("{1} characters", length)
              }
            >
              <StatTile label={t("Rank")} value={formatOrdinal(rank)} />
              <StatTile label={t("Solvers at this length")} value={formatCount(totalUsers)} />
              <StatTile
                label={t("Share of solvers")}
                value={formatShare(totalUsersPercent / 100)}
              />
            </ChartPanel>
          );
        }}
      >
        {entries.map(({ position, totalUsersPercent, isBestSolution }) => (
          <span
            key={position}
            className={styles.bar}
            data-best={isBestSolution || undefined}
            style={{
              left: `${toPercent(position, x)}%`,
              height: `${toPercent(totalUsersPercent, y)}%`,
              maxWidth: `calc(${100 / entries.length}% - 2px)`,
            }}
          />
        ))}
        {path && (
          <PlotCurves>
            <path className={styles.area} d={`${path}V100H${toPercent(0, x)}z`} />
            <path className={styles.curve} d={path} />
          </PlotCurves>
        )}
        {markers.map(({ kind, position, label }) => (
          <span
            key={kind}
            className={styles.marker}
            data-kind={kind}
            data-side={kind !== "record" && position > middle ? "left" : "right"}
            style={{ left: `${toPercent(position, x)}%` }}
          >
            <span>{label}</span>
          </span>
        ))}
      </Plot>
      <ChartFrame>
        <ChartLegendItem
          kind="bar"
          color="var(--color-primary-blue)"
          label={t("Share of solvers")}
        />
        <ChartLegendItem kind="bar" color="var(--color-secondary-pink)" label={t("Your best")} />
        <ChartLegendItem color="var(--color-secondary-orange)" label={t("Distribution")} />
      </ChartFrame>
    </section>
  );
}

/** Every how many lengths one is written, so that none runs into the next. */
function getTickStep(count: number): number {
  // Up to 30 lengths the step is 1 and each is written; from 31 to 60 it is 2, so every other one
  // is.
  return Math.ceil(count / 30);
}
