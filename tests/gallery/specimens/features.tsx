/*
 * Shows the smaller parts that features are built from: tag inputs, sliders, status icons,
 * popovers, a full-screen layout for tools and a chart. The tag inputs and sliders are controlled,
 * each with its own value and setter in FeatureSpecimens. The chart draws one list of times twice,
 * as bars and as a smooth curve, on a scale from 0 to 100 in both directions, so the numbers in
 * both have to agree with the axes.
 */
import { Dialog } from "@base-ui/react/dialog";
import { Info } from "lucide-react";
import { useState } from "react";
import {
  ChartFrame,
  ChartLegendItem,
  ChartPanel,
  Plot,
  PlotBar,
  PlotCurves,
  StatTile,
  toSmoothPath,
} from "../../../apps/web/ui/charts/index.ts";
import {
  Button,
  DialogRoot,
  FullscreenDialogLayout,
  IconButton,
  InfoPopover,
  LoadingOverlay,
  PreviewChip,
  RetryButton,
  Slider,
  StatDefinition,
  TagInput,
  TestStatusIcon,
} from "../../../apps/web/ui/index.ts";
import styles from "../gallery.module.css";
import { Row, Specimen, Stack } from "../specimen.tsx";

/**
 * Latencies in milliseconds, whose number and peak are built into the chart below. Eight samples
 * make each bar 100 / 8 = 12.5 wide and end the x axis at 8, and the highest, 14, has to stay
 * under the 15 at the top of the y axis. Another sample or a higher one means changing those
 * numbers and the labels that mention them.
 */
const times = [12, 9, 14, 8, 8, 11, 7, 9];

/** What the features draw their own parts with. */
export function FeatureSpecimens() {
  // "logs" is not among the available tags, so the input also shows a value of the kind that
  // allowCreate lets a user add.
  const [tags, setTags] = useState(["dates", "logs"]);
  // The type is written out because an empty array alone would be inferred as never[], which no
  // tag could be put into. This input offers no tags and allows no new ones, so it shows the empty
  // case.
  const [filter, setFilter] = useState<string[]>([]);
  // Lies on the slider's grid: 0.5 plus eight steps of 0.25 is 2.5.
  const [speed, setSpeed] = useState(2.5);
  // A pair of numbers instead of a single one makes the slider a range. Without the written type
  // TypeScript would infer number[], which no longer says that there are exactly two.
  const [range, setRange] = useState<readonly [number, number]>([20, 60]);
  // In the chart the first sample, 12 ms, gives a bar that starts at 0, is 12.5 wide and 100 * 12
  // / 15 = 80 high. The curve passes through the middle of that bar's top: x is 6.25, and y is 100
  // - 80 = 20, because SVG counts y downwards. The stop for the same sample is 0.5 on an axis from
  // 0 to 8, again 6.25 percent, so reading, bar and curve line up. Indexes can serve as keys since
  // the samples never change order.
  return (
    <>
      <Specimen title="Tags and sliders">
        <Stack>
          <TagInput
            allowCreate
            availableTags={["dates", "mail", "numbers"]}
            value={tags}
            onValueChange={setTags}
          />
          <TagInput availableTags={[]} value={filter} onValueChange={setFilter} />
          <Slider
            ariaLabel="Speed"
            min={0.5}
            max={10}
            step={0.25}
            tickCount={5}
            formatTick={(value) => `${value}×`}
            value={speed}
            onValueChange={setSpeed}
          />
          <Slider
            ariaLabel="Events"
            min={0}
            max={100}
            tickValues={[25, 50, 75]}
            value={range}
            onValueChange={setRange}
          />
        </Stack>
      </Specimen>

      <Specimen title="Parts of features">
        <Row>
          {(["passed", "failed", "running", "queued", null] as const).map((status) => (
            <TestStatusIcon key={status} testStatus={status} />
          ))}
          <PreviewChip text="Pattern" preview={<code>\d+</code>} onRemove={() => {}} />
          <InfoPopover
            title="Export options"
            tooltip="Choose what is exported"
            trigger={<IconButton variant="ghost" icon={Info} aria-label="Export options" />}
          >
            Twelve columns
          </InfoPopover>
          <RetryButton variant="ghost" onRetry={() => {}} />
          <DialogRoot>
            <Dialog.Trigger render={<Button text="Tool…" />} />
            <Dialog.Portal>
              <FullscreenDialogLayout
                title="A tool"
                toolbarControls={<Button text="Control" />}
                toolbarActions={<Button text="Action" />}
                footerLeading="A remark"
                footerActions={<Button color="primary" text="Apply" />}
              >
                What the tool shows
              </FullscreenDialogLayout>
            </Dialog.Portal>
          </DialogRoot>
        </Row>
        <Row>
          <dl className={styles.row}>
            <StatDefinition label="Median" value="8.5 ms" detail="of 8 samples" />
            <StatDefinition label="Slowest" value="14 ms" />
          </dl>
          <div className={styles.loading}>
            Old results
            <LoadingOverlay isVisible />
          </div>
        </Row>
      </Specimen>

      <Specimen title="Charts">
        <div className={styles.chart}>
          <Plot
            label="Latency of eight samples"
            x={{ from: 0, to: 8, label: "Sample", format: String, isWhole: true }}
            y={{ from: 0, to: 15, label: "Latency", format: (value) => `${value} ms` }}
            stops={times.map((_, index) => index + 0.5)}
            renderReading={(index) => (
              <ChartPanel title={`Sample ${index + 1}`}>
                <StatTile
                  color="var(--match-group-0)"
                  label="Latency"
                  value={`${times[index]} ms`}
                />
              </ChartPanel>
            )}
          >
            {times.map((time, index) => (
              <PlotBar key={index} left={12.5 * index} width={12.5} height={(100 * time) / 15} />
            ))}
            <PlotCurves>
              <path
                d={toSmoothPath(
                  times.map((time, index) => [12.5 * index + 6.25, 100 - (100 * time) / 15]),
                )}
                stroke="var(--match-group-4)"
              />
            </PlotCurves>
          </Plot>
        </div>
        <ChartFrame>
          <ChartLegendItem label="Latency" color="var(--match-group-0)" kind="bar" />
          <ChartLegendItem label="Trend" color="var(--match-group-4)" />
        </ChartFrame>
      </Specimen>
    </>
  );
}
